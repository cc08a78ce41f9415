import { expect, test } from 'vitest'
import { suggestName } from './suggested-name'

test.each([
  ['', ''],
  ['林间小鹿', '林间小鹿的频道'],
  ['一二三四五六七八九', '一二三四五六七八九的频道'],
  ['一二三四五六七八九十', '一二三四五六七...的频道'],
  ['abcdefghijkl', 'abcdefghi...的频道'],
  ['abcdefgh👩‍🚀👍🏽🎲', 'abcdefgh👩‍🚀...的频道'],
])('%s founds %s', (nickname, name) => {
  expect(suggestName(nickname)).toBe(name)
})
