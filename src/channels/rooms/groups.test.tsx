import { renderToString } from 'react-dom/server'
import { Provider } from 'react-redux'
import { expect, test, vi } from 'vitest'
import { defaultLogger } from '../../log/page-log'
import { createStore } from '../../start/create-store'
import { useCurrentGroupList } from '../current-channel'
import { firstChannelsSlice } from '../first-channels'
import { channelSlice } from '../visit/visited-channel'
import { groupSlice, selectSecondChannelIdsByFid } from './groups'
import { useQueryGroupBySubChannelId } from './sub-channel-views'

const { store } = createStore()

const group = (id: number, sidList: number[], type = 1) => ({
  key: `${id}:5`,
  id,
  belongFirstChannelId: 5,
  name: '',
  type,
  sidList,
})

test('archive groups start folded and then stay as the user leaves them', () => {
  const { reducer, actions } = groupSlice
  const load = actions.upsertManyGroups([group(1, []), group(2, [21], 2), group(0, [], 2)])
  const folds = (...steps: Parameters<typeof reducer>[1][]) =>
    Object.values(steps.reduce(reducer, reducer(undefined, { type: '' })).entities).map(
      ({ foldState }) => foldState,
    )
  expect(folds(load)).toEqual([undefined, true, undefined])
  expect(folds(load, actions.toggleGroupFoldState('2:5'), load)).toEqual([
    undefined,
    false,
    undefined,
  ])
})

test('sub-channels come in the order of their groups, past a group that is not there', () => {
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

test('a deleted sub-channel leaves its group, and the log shows what is left', () => {
  const info = vi.spyOn(defaultLogger, 'info').mockImplementation(() => {})
  const { removeSecondChannelFromGroup, upsertManyGroups } = groupSlice.actions
  store.dispatch(upsertManyGroups([group(3, [31, 32]), group(4, [41])]))
  store.dispatch(removeSecondChannelFromGroup({ firstChannelID: 0, secondChannelID: 31 }))
  expect(info).not.toHaveBeenCalled()

  const payload = { firstChannelID: 5, secondChannelID: '31' }
  store.dispatch(removeSecondChannelFromGroup(payload))
  expect(info.mock.calls).toEqual([['删除子频道成功， 清理本地数据', payload, group(3, [32])]])
  expect(store.getState().channel.group.entities['3:5']).toEqual(group(3, [32]))
})

function FoundGroups() {
  const { getLv2Group } = useCurrentGroupList()
  return `${getLv2Group('3')?.key} ${useQueryGroupBySubChannelId('31')}`
}

test('views find a group by the text of its id, and by that of a sub-channel', () => {
  store.dispatch(groupSlice.actions.upsertManyGroups([group(3, [31])]))
  const channel = { id: 5, secondChannelGroupIds: ['3:5'] }
  store.dispatch(firstChannelsSlice.actions.upsertFirstChannelInfo(channel))
  store.dispatch(channelSlice.actions.willEnterChannel({ firstChannelId: 5 }))
  const drawn = renderToString(
    <Provider store={store}>
      <FoundGroups />
    </Provider>,
  )
  expect(drawn).toBe('3:5 3')
})
