import { expect, test } from 'vitest'
import { packParts, unpackParts } from './packed-parts'

test.each([
  ['', '{}'],
  ['users/鹿\n"1"', JSON.stringify({ nick: '林间小鹿 🦌\n', long: 'a"\\'.repeat(9000) })],
])('parts come back as they were, in half the characters: %j', (part, text) => {
  const parts = new Map([
    [part, text],
    ['gone', null],
  ])
  const packed = packParts(parts)
  expect(unpackParts(packed)).toEqual(parts)
  expect(packed.length).toBeLessThan(text.length / 2 + 40)
})
