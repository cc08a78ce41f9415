/*
 * Checks that special entries move to the front while the others keep their order, and where
 * headers stand.
 */
import { expect, test } from 'vitest'
import { headersOf, sortAtEntries } from './at-entries'

/**
 * Leaves `categoryName` out altogether when none is given.
 */
const member = (nickname: string, categoryName?: string, userType = 0) => ({
  hashUid: nickname,
  nickname,
  userType,
  ...(categoryName !== undefined && { categoryName }),
})

test('every entry shows, under the initials in their order', () => {
  const entries = sortAtEntries([
    member('无'),
    member('阿'),
    member('全体成员', undefined, 2),
    member('a', 'A'),
    member('b', 'B'),
    member('late a', 'A'),
    member('1', '#'),
  ])
  expect(entries.map(({ nickname }) => nickname)).toEqual([
    '全体成员',
    '无',
    '阿',
    'a',
    'b',
    'late a',
    '1',
  ])
  // "late a" follows B, so its A begins no second header.
  expect(headersOf(entries)).toEqual([undefined, undefined, undefined, 'A', 'B', undefined, '#'])
})
