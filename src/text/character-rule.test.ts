/*
 * Fixes how names are measured, cut and searched for emoji, by cases that use the half-place rule.
 */
import { expect, test } from 'vitest'
import { getEmojiCount, getUnicodeLength, hasEmoji, setTriggerValue } from './character-rule'

// The family is four emoji with joiners between them, hence one character. © is a single byte and
// so counts one half.
test.each([
  ['abcd', 2],
  ['频道a', 2.5],
  ['👨‍👩‍👧‍👦', 1],
  ['🎉🎉', 2],
  ['©', 0.5],
])('%s counts %d', (text, length) => {
  expect(getUnicodeLength(text, true)).toBe(length)
})

/**
 * 23 letters take 11.5 of the 12 places: one more letter fits, a Chinese character doesn't.
 */
const letters = 'x'.repeat(23)

// The columns after the title are atEnd, previous, next and kept. In the last case the number of
// characters stays 12, so the edit isn't longer and is accepted.
test.each([
  ['a letter too many at the end goes', true, `${letters}y`, `${letters}yz`, `${letters}y`],
  ['half a place is none for a Chinese character', true, letters, `${letters}频`, letters],
  ['a pasted text is cut', true, '', '频'.repeat(40), '频'.repeat(12)],
  ['inside a full text nothing is added', false, `${letters}y`, `z${letters}y`, `${letters}y`],
  ['but replaced', false, '频'.repeat(12), `道${'频'.repeat(11)}`, `道${'频'.repeat(11)}`],
])('%s', (_case, atEnd, previous, next, kept) => {
  expect(setTriggerValue(atEnd, previous, next, 12, true)).toBe(kept)
})

test('emoji are found wherever they stand', () => {
  expect(getEmojiCount('好👍a👩‍🚀')).toBe(2)
  expect(getEmojiCount('只有文字 1#*')).toBe(0)
})

// The keycap is found by its U+20E3, since the digit before it is ruled out.
test.each(['好👍', '家🇨🇳', '©2024', '商标™', '1️⃣号'])('a name may not be "%s"', (name) => {
  expect(hasEmoji(name)).toBe(true)
})
test('but have digits, signs and stars', () => expect(hasEmoji('3#楼*★')).toBe(false))
