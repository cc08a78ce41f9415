import { expect, test } from 'vitest'
import { gradeConnection } from './connection-quality'

test.each([
  [0, 0, 'high', 0],
  [0, 100, 'high', 100],
  [0, 150, 'medium', 150],
  [0, 200, 'low', 200],
  [0, -5, 'unsupported', -1],
  [0, undefined, 'unsupported', -1],
  [-1, 30, 'unsupported', -1],
  [-2, 30, 'default', -1],
  [1, 0, 'default', -1],
] as const)('status %s with %s ms is %s', (status, send_rtt, type, delay) => {
  expect(gradeConnection({ status, send_rtt })).toMatchObject({ type, delay })
})
