import { expect, test } from 'vitest'
import { filterCollectionData, filterDriveBlackData, filterLotteryData } from './extra-data'

const custom = (bizType: number, data: object) => ({
  type: 'TIMCustomElem',
  payload: { data: JSON.stringify({ bizType, data }) },
  sequence: 7,
})

test.each([
  [custom(1301, { lotteryId: 5 }), ['7', null, null]],
  [custom(1301, { lotteryId: 0 }), [null, null, null]],
  [custom(1303, { surveyId: 'a' }), [null, 7, null]],
  [custom(1305, { schemeId: 1 }), [null, null, 7]],
  [{ ...custom(1305, { schemeId: 1 }), type: 'TIMTextElem' }, [null, null, null]],
  [{ type: 'TIMCustomElem', payload: { data: 'no JSON' }, sequence: 7 }, [null, null, null]],
])('message %# needs extra data as its kind says', (message, needed) => {
  const filters = [filterLotteryData, filterCollectionData, filterDriveBlackData]
  expect(filters.map((filter) => filter(message))).toEqual(needed)
})
