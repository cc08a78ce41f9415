/*
 * Checks which action the page gets for a link, and that foreign, broken or unknown links give
 * none.
 */
import { expect, test } from 'vitest'
import { routeActionOf } from './scheme-url'

const channel = (type: string, fid: number, sid: number) => ({ type, payload: { fid, sid } })

// An absent parameter reads as 0, because Number(null) is 0, while "abc" gives NaN. A lone "%"
// can't be decoded, which voids the whole link.
test.each([
  ['zvchannel://main?fid=12&sid=34&url_source=7', channel('gotoChannelFromShare', 12, 34)],
  ['zvchannel://main/?fid=12&sid=34&url_source=8', channel('gotoChannel', 12, 34)],
  ['zvchannel://main?fid=%31%32', channel('gotoChannel', 12, 0)],
  ['zvchannel://main', channel('gotoChannel', 0, 0)],
  ['zvchannel://main?fid=abc', channel('gotoChannel', Number.NaN, 0)],
  ['zvchannel://login', { type: 'openLogin', payload: {} }],
  ['zvchannel://settings', undefined],
  ['zvchannel://main?fid=%', undefined],
  ['zvchannel://', undefined],
  ['https://main?fid=12', undefined],
  ['', undefined],
])('%s', (link, action) => {
  expect(routeActionOf(link)).toEqual(action)
})
