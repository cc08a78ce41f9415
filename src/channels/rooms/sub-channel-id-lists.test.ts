import { expect, test } from 'vitest'
import { SubChannelType } from '#common/channel-kinds'
import { createStore } from '../../start/create-store'
import { firstChannelsSlice } from '../first-channels'
import { groupSlice } from './groups'
import { mySubChannelMsgsSlice } from './my-sub-channel-messages'
import { selectSubChannelIdListsByType } from './sub-channel-id-lists'
import { subChannelSlice } from './sub-channels'

const { chat, post, voice } = SubChannelType

test('sub-channels to mark as read, by what has to be done for them', () => {
  const { store } = createStore()
  const add = (
    firstChannelId: number,
    ...subChannels: [id: number, kind: number, inside: 0 | 1][]
  ) => {
    const key = `1:${firstChannelId}`
    const sidList = subChannels.map(([id]) => id)
    const group = { key, id: 1, belongFirstChannelId: firstChannelId, name: '', type: 1, sidList }
    store.dispatch(groupSlice.actions.upsertManyGroups([group]))
    store.dispatch(
      firstChannelsSlice.actions.upsertFirstChannelInfo({
        id: firstChannelId,
        secondChannelGroupIds: [key],
      }),
    )
    store.dispatch(
      subChannelSlice.actions.upsertManySubChannel(
        subChannels.map(([secondChannelId, secondChannelType, inside]) => ({
          secondChannelId,
          secondChannelType: secondChannelType as typeof chat,
          inside,
          ...(firstChannelId === 5 && { extFirstChannelId: '5' }),
        })),
      ),
    )
  }
  add(5, [51, chat, 1], [52, chat, 1], [53, chat, 0], [54, post, 0], [55, voice, 0])
  add(6, [61, post, 1])
  store.dispatch(
    mySubChannelMsgsSlice.actions.upsertManySubChannelMsgs([
      { id: 51, unreadCount: 0, groupAtInfoList: [{}] },
      { id: 52, unreadCount: 0, groupAtInfoList: [] },
      { id: 53, unreadCount: 2 },
      { id: 55, unreadCount: 2 },
    ]),
  )

  const ids = (firstChannelId: number) => {
    const lists = selectSubChannelIdListsByType(store.getState(), firstChannelId)
    return Object.values(lists).map((list: { secondChannelId: number }[]) =>
      list.map(({ secondChannelId }) => secondChannelId),
    )
  }
  expect(ids(5)).toEqual([[51, 53], [54], [53]])
  expect(ids(0)).toEqual([[51, 53], [54, 61], [53]])
  const { postChannelIdList } = selectSubChannelIdListsByType(store.getState(), 0)
  expect(postChannelIdList.map(({ firstChannelId }) => firstChannelId)).toEqual([5, 0])
})
