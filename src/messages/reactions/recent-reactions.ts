import { DataCenter } from '../../store/data-center'
import type { ReactionEmotion } from './reaction-emotions'

const KEY = 'channel_reaction_emotion_list_latest'
const KIND = 1
const KEPT = 10

/** What the user reacted with lately, the newest first. */
export function getLastReactionEmotion(): ReactionEmotion[] {
  const kept = DataCenter.localStorage.get(KEY) as Record<number, unknown> | null
  const list = kept?.[KIND]
  return Array.isArray(list) ? list : []
}

export function setLastReactionEmotion(emoji: ReactionEmotion): void {
  const others = getLastReactionEmotion().filter(({ id }) => Number(id) !== Number(emoji.id))
  DataCenter.localStorage.set(KEY, { [KIND]: [emoji, ...others].slice(0, KEPT) })
}
