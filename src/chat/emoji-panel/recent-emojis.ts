import { type EmojiEntry, LOCAL_ARRAY_EMOJIS, LOCAL_ARRAY_ZVEMOJIS } from '../../text/emojis'
import { parseJson } from '../../text/json'

const MOST = 10

const SETS = {
  emoji: { key: '_LATES_EMOJI', emojis: LOCAL_ARRAY_EMOJIS },
  zvemoji: { key: '_LATES_ZVEMOJI', emojis: LOCAL_ARRAY_ZVEMOJIS },
}

export type EmojiKind = keyof typeof SETS

/** The latest choices from a set, newest first. */
export function readRecentEmojis(kind: EmojiKind): EmojiEntry[] {
  const { key, emojis } = SETS[kind]
  const held = parseJson(localStorage.getItem(key))
  if (!Array.isArray(held)) return []
  // Their pictures may have moved since.
  return held.flatMap((old) => emojis.find(({ id }) => Number(id) === Number(old?.id)) ?? [])
}

export function addRecentEmoji(kind: EmojiKind, emoji: EmojiEntry): void {
  const others = readRecentEmojis(kind).filter(({ id }) => id !== emoji.id)
  localStorage.setItem(SETS[kind].key, JSON.stringify([emoji, ...others].slice(0, MOST)))
}
