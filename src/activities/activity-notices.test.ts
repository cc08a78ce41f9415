import { expect, test } from 'vitest'
import type { ImMessage } from '../im/im-records'
import { isAuctionIn, toSquadState } from './activity-notices'

const originMessage = {} as ImMessage

test.each([
  [
    { msgType: 30, schemeId: 4, originMessage },
    { msgType: 30, data: { schemeId: 4 } },
  ],
  [
    { msgType: 31, schemeId: 4 },
    { msgType: 31, data: {} },
  ],
  [{ schemeId: 4 }, { msgType: 0, data: {} }],
])('%o is told as %o', (notice, state) => {
  expect(toSquadState(notice)).toEqual(state)
})

test.each([
  [{ firstChannelId: 1, secondChannelIdList: ['2', 3] }, true],
  [{ firstChannelId: 1, secondChannelIdList: [4] }, false],
  [{ firstChannelId: 5, secondChannelIdList: [3] }, false],
  [{ firstChannelId: 1 }, false],
])('an auction in %o is held here: %s', (notice, isHere) => {
  expect(isAuctionIn(notice, { firstChannelId: 1, secondChannelId: 3 })).toBe(isHere)
})
