import { escapeRegExp } from 'es-toolkit'
import type { EmojiCodes } from '../../text/emojis'
import { anchorReader } from './anchors'
import type { MentionEntry, TextMarks, TextPayloadPart } from './parts'

export interface ParseContext {
  emojis: EmojiCodes
  /** The key of the open channel's live room, asked for only where an anchor leads there. */
  liveRoomKey: () => string
}

/**
 * Cuts a text at its line breaks, emoji, anchors and mentions, in one pass: texts come from
 * strangers and may hold nothing but "[" or "@", a hundred thousand of them.
 */
export function parseText(
  text: string,
  marks: TextMarks,
  { emojis, liveRoomKey }: ParseContext,
): TextPayloadPart[] {
  const parts: TextPayloadPart[] = []
  const anchors = marks.linkTargetTopic ?? []
  const anchorAt = findNames(
    '#',
    anchors.map(({ name }) => name),
  )
  const toAnchor = anchorReader(anchors, liveRoomKey)
  const namedMentionAt = findNames('@', marks.atUserOrder ? [] : Object.keys(marks.atUsers ?? {}))
  const mentions = new Map(marks.atUserOrder?.map((entry) => [Number(entry.atIndex), entry]))
  let mentionCount = 0

  /** Where the plain text begins that no part holds yet. */
  let start = 0
  /** Whom its first character mentions, though the name written behind it is another one. */
  let renamed: MentionEntry | undefined

  const endPlainText = (end: number) => {
    let plain = text.slice(start, end)
    if (renamed && plain !== '@') {
      parts.push(toMention(renamed))
      plain = plain.slice(1 + nameInText(renamed, marks).length)
    }
    renamed = undefined
    if (plain) parts.push({ type: 'text', value: plain })
  }
  const add = (part: TextPayloadPart, at: number, length: number) => {
    endPlainText(at)
    parts.push(part)
    start = at + length
  }

  const special = /[\n\r#@]|\[[^[\]\n\r]+\]/g
  for (let found = special.exec(text); found; found = special.exec(text)) {
    const at = found.index
    const [mark] = found
    if (mark === '\n' || mark === '\r') {
      add({ type: 'br' }, at, 1)
    } else if (mark === '#') {
      const name = anchorAt(text, at)
      if (name) add(toAnchor(name), at, name.length)
    } else if (mark !== '@') {
      const emoji = emojis.get(mark)
      if (emoji) add({ type: 'emoji', value: emoji.src, key: mark }, at, mark.length)
    } else if (mentions.size > 0) {
      mentionCount++
      const entry = mentions.get(mentionCount)
      const name = entry && nameInText(entry, marks)
      if (entry && name && text.startsWith(name, at + 1)) {
        add(toMention(entry), at, 1 + name.length)
      } else {
        endPlainText(at)
        start = at
        renamed = entry
      }
    } else {
      const name = namedMentionAt(text, at)
      const uHashId = String(marks.atUsers?.[name.slice(1, -1)] || '')
      if (name) add({ type: '@', value: name, uHashId }, at, name.length)
    }
    special.lastIndex = Math.max(start, at + 1)
  }
  endPlainText(text.length)
  return parts
}

/** More names than a text of ours can hold, and longer ones, would only make its readers wait. */
const MOST_NAMES = 300
const LONGEST_NAME = 100

/** Finds which of the names stands behind the prefix at this place, with the blank that ends it. */
function findNames(prefix: string, names: readonly string[]) {
  const sought = [...new Set(names.slice(0, MOST_NAMES))]
    .filter((name) => name.length <= LONGEST_NAME)
    .sort((a, b) => b.length - a.length)
  if (sought.length === 0) return () => ''
  const pattern = new RegExp(`${prefix}(?:${sought.map(escapeRegExp).join('|')}) `, 'y')
  return (text: string, at: number) => {
    pattern.lastIndex = at
    return pattern.exec(text)?.[0] ?? ''
  }
}

function nameInText({ nickname, channelNickname }: MentionEntry, { atUserSource }: TextMarks) {
  const name = (atUserSource === 1 && channelNickname) || nickname
  if (typeof name !== 'string') throw new Error('A mention has no name')
  return name
}

const toMention = ({ nickname, channelNickname, hashUid }: MentionEntry): TextPayloadPart => ({
  type: '@',
  value: `@${channelNickname || nickname} `,
  uHashId: hashUid,
})
