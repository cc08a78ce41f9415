import { expect, test } from 'vitest'
import { applyRecords, toSubChannelConfigs } from './notify-states'

test.each([
  [0, 0, 0],
  [1, 1, 0],
  [2, 0, 1],
  [3, 1, 1],
])('status %i', (status, notifyStatus, lockStatus) => {
  const configs = toSubChannelConfigs('5', { secondChannelStatusMap: { 9: status } })
  expect(configs[9]).toMatchObject({ notifyStatus, lockStatus, parentChannelID: 5 })
})

test('new records hold over known ones, whose other fields stay', () => {
  const known = applyRecords([{}, {}], {
    5: { channelNotifyStatus: 1, secondChannelStatusMap: { 9: 1, 10: 1 } },
    6: { channelNotifyStatus: 1 },
  })
  const [first, second] = applyRecords([{ ...known[0], 5: { inside: 1 } }, known[1]], {
    5: { channelNotifyStatus: 0, secondChannelStatusMap: { 9: 0 } },
  })
  expect(first).toEqual({ 5: { inside: 1, channelNotifyStatus: 0 }, 6: { channelNotifyStatus: 1 } })
  expect(second).toMatchObject({ 9: { notifyStatus: 0 }, 10: { notifyStatus: 1 } })
})
