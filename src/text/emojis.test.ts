import { expect, test } from 'vitest'
import { EMOJI_CODES, LOCAL_ARRAY_EMOJIS, LOCAL_ARRAY_ZVEMOJIS } from './emojis'

test('every emoji has its own picture and a code that no other has', () => {
  expect(LOCAL_ARRAY_EMOJIS).toHaveLength(59)
  expect(LOCAL_ARRAY_EMOJIS[11]).toMatchObject({ id: '59', alt: '牛B' })
  expect(LOCAL_ARRAY_ZVEMOJIS).toHaveLength(43)
  expect(LOCAL_ARRAY_ZVEMOJIS[42]).toMatchObject({ id: '143', alt: '小丑' })
  expect(EMOJI_CODES.size).toBe(59 + 43)
  for (const { id, src } of EMOJI_CODES.values()) expect(src).toContain(`/${id}.svg`)
})
