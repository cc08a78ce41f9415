import { expect, test } from 'vitest'
import { formatOnline, formatUnreadCount } from './counts'

test.each([
  [100, '99+'],
  [99, 99],
  ['@120', '@99+'],
  ['@12', '@12'],
  ['120', '120'],
])('%s unread show as %s', (count, shown) => expect(formatUnreadCount(count)).toBe(shown))

test.each([
  [9999.6, 10000],
  [12345, '1.2万'],
  ['150000000', '1.5亿'],
  [0, 0],
  [-3, 0],
  ['abc', 'abc'],
  [{}, ''],
])('%s users online show as %s', (count, shown) => expect(formatOnline(count)).toBe(shown))
