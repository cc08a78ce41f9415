import { expect, test } from 'vitest'
import { remainingTime } from './remaining-time'

test.each([
  [90_061, '1天1小时1分1秒'],
  [86_400, '1天0小时0分0秒'],
  [3600, '1小时0分0秒'],
  [59, '59秒'],
  [0, '--'],
  [-5, '--'],
  [Number.NaN, '--'],
])('%s seconds are %s', (seconds, words) => {
  expect(remainingTime(seconds)).toBe(words)
})
