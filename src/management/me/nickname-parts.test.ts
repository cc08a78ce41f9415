import { expect, test } from 'vitest'
import { joinParts, splitByRule } from './nickname-parts'

test.each([
  ['小鹿', '随便叫', undefined],
  ['x-y', '城市-称呼-器材', 'x-y-'],
  ['x-y-z-w', '城市-称呼-器材', 'x-y-z'],
  ['', '城市-称呼-器材', ''],
])('"%s" by the rule "%s" is saved as %s', (nickname, example, saved) => {
  const parts = splitByRule(nickname, example)
  expect(parts && joinParts(parts)).toBe(saved)
})
