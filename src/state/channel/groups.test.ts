import { expect, test } from 'vitest'
import { createStore } from '../create-store'
import { firstChannelsSlice } from './first-channels'
import { groupSlice, selectSecondChannelIdsByFid } from './groups'

test('sub-channels come in the order of their groups, past a group that is not there', () => {
  const { store } = createStore()
  const group = (id: number, sidList: number[]) => ({
    key: `${id}:5`,
    id,
    belongFirstChannelId: 5,
    name: '',
    type: 1,
    sidList,
  })
  store.dispatch(groupSlice.actions.upsertManyGroups([group(1, [11]), group(3, [32, 31])]))
  store.dispatch(
    firstChannelsSlice.actions.upsertFirstChannelInfo({
      id: 5,
      secondChannelGroupIds: ['3:5', '2:5', '1:5'],
    }),
  )
  expect(selectSecondChannelIdsByFid(store.getState(), 5)).toEqual([32, 31, 11])
  const absent = selectSecondChannelIdsByFid(store.getState(), 6)
  expect(absent).toEqual([])
  expect(selectSecondChannelIdsByFid(store.getState(), 7)).toBe(absent)
})
