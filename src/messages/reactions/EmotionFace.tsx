import type { ReactionEmotion } from './reaction-emotions'

/** A kind without a picture is called by its name. */
export function EmotionFace({ emoji: { url, thumbUrl, name } }: { emoji: ReactionEmotion }) {
  const src = url || thumbUrl
  return src ? <img src={src} alt={name} /> : name
}
