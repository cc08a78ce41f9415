import { expect, test } from 'vitest'
import { orderStage } from './stage-order'

const ME = 5

test.each([
  [
    'the owner, the user, then who spoke last',
    { 1: [2, 10], 2: [4, 30], 3: [1, 0], 5: [4, 0] },
    [3, 5, 2, 1],
  ],
  ['of two administrators the first one', { 1: [4, 5], 2: [2, 0], 3: [2, 9] }, [2, 3, 1]],
  ['of two team owners the first one, once', { 1: [4, 5], 2: [9, 0], 3: [9, 1] }, [2, 1, 3]],
  ['an administrator and the team owner', { 1: [4, 5], 2: [9, 0], 3: [2, 0] }, [3, 2, 1]],
  ['the user who is the owner, once', { 1: [4, 5], 5: [1, 0] }, [5, 1]],
])('%s', (_name, people, order) => {
  const members = Object.fromEntries(
    Object.entries(people).map(([uid, [identityGroupType = 0, lastUnMuteTime = 0]]) => [
      uid,
      { uid, identityGroupType, lastUnMuteTime },
    ]),
  )
  expect(orderStage(Object.keys(people).map(Number), members, ME)).toEqual(order)
})
