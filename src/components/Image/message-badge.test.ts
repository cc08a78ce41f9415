import { expect, test } from 'vitest'
import { toBadge } from './message-badge'

test.each([
  [{ hasAtMessage: true, atMessageCount: 1, messageCount: 3 }, 3, '@1'],
  [{ hasAtMessage: true, atMessageCount: 120 }, 3, '@99+'],
  [{ messageCount: 100, realUnreadMessage: 300 }, 2, '99+'],
  [{ realUnreadMessage: 5 }, 1, ''],
  [{}, 0, ''],
])('%o shows badge %d "%s"', (notify, kind, text) => {
  expect(toBadge(notify)).toEqual({ kind, text })
})
