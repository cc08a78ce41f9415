/** Names and reasons in channels are measured by this rule: a letter counts one half, an emoji one. */

const JOINER = '\u200d'
const isEmoji = (point: string) =>
  /^[\p{Emoji_Presentation}\p{Extended_Pictographic}]$/u.test(point)
const isSingleByte = (character: string) => character.length === 1 && character <= '\u00ff'

/** What counts as one character: a code point, or several emoji that are joined to one picture. */
function toCharacters(text: string): string[] {
  const characters: string[] = []
  let isAfterJoiner = false
  let endsWithEmoji = false
  for (const point of text) {
    const isJoiner = point === JOINER
    if (isJoiner || (isAfterJoiner && isEmoji(point))) {
      if (endsWithEmoji) characters.push(`${characters.pop()}${point}`)
    } else {
      characters.push(point)
      endsWithEmoji = isEmoji(point) && !isSingleByte(point)
    }
    isAfterJoiner = isJoiner
  }
  return characters
}

const weightOf = (character: string) => (isSingleByte(character) ? 0.5 : 1)

/** May end in .5. Without the rule it is the number of code points. */
export function getUnicodeLength(text: string, useRule: boolean): number {
  if (!useRule) return [...text].length
  return toCharacters(text).reduce((length, character) => length + weightOf(character), 0)
}

export const getEmojiCount = (text: string): number =>
  toCharacters(text).filter(
    (character) => isEmoji([...character][0] ?? '') && !isSingleByte(character),
  ).length

function cut(text: string, limit: number, useRule: boolean): string {
  if (!useRule) return [...text].slice(0, limit).join('')
  if (!(limit > 0)) return text
  let length = 0
  const isWithin = (character: string) => {
    length += weightOf(character)
    return length <= limit
  }
  const characters = toCharacters(text)
  const end = characters.findIndex((character) => !isWithin(character))
  return end < 0 ? text : characters.slice(0, end).join('')
}

/**
 * The text to keep after an edit. At the end of a text that is full the rest is cut away; inside it
 * the edit is refused, because the end of the text would have to go for it.
 */
export function setTriggerValue(
  atEnd: boolean,
  previous: string,
  next: string,
  limit: number,
  useRule: boolean,
): string {
  if (atEnd) return cut(next, limit, useRule)
  const isLonger = toCharacters(next).length > toCharacters(previous).length
  return isLonger && getUnicodeLength(next, useRule) > limit ? previous : next
}

/** Where the caret stands at the end, or an input doesn't tell, an edit counts as one at the end. */
export const isEditAtEnd = (caret: number | null, text: string, limit: number): boolean =>
  !caret || caret === text.length || caret >= limit + 1

/** Also those of one byte, such as ©. Digits are none, as long as nothing makes them one. */
export const hasEmoji = (text: string): boolean => /(?![0-9#*])\p{Emoji}|\u20e3/u.test(text)
