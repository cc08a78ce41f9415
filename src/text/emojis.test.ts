import { expect, test } from 'vitest'
import { LOCAL_ARRAY_EMOJIS } from './emojis'
import { COMMON_REGEX } from './patterns'

test('every emoji has its picture and a name that is found in text', () => {
  expect(LOCAL_ARRAY_EMOJIS).toHaveLength(59)
  expect(LOCAL_ARRAY_EMOJIS[11]).toMatchObject({ id: '59', alt: '牛B' })
  for (const { id, alt, src } of LOCAL_ARRAY_EMOJIS) {
    expect(src).toContain(`/${id}.svg`)
    expect(`a[${alt}][b`.match(COMMON_REGEX.emoji)).toEqual([`[${alt}]`])
  }
})
