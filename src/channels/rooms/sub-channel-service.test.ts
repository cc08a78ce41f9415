import { expect, test, vi } from 'vitest'
import { SubChannelBizType } from '#common/channel-kinds'
import type { ApiEnvelope } from '#common/webapi/types'
import { getSingleInstance } from '../../services/service-look-up'
import { StreamServices } from '../../services/streams'
import { createStore } from '../../start/create-store'
import { userHttp } from '../../webapi/http'
import { selectFirstChannelById } from '../first-channels'
import { channelSlice } from '../visit/visited-channel'
import { ChildChannelServices } from './child-channel-services'
import { selectSecondChannelIdsByFid } from './groups'
import { SubChannelService } from './sub-channel-service'
import { selectSubChannelInfoById, subChannelSlice } from './sub-channels'

vi.mock('../../webapi/http', () => ({ userHttp: { post: vi.fn() } }))
vi.stubGlobal('api', { logToFile: vi.fn() })

const { store } = createStore()
const state = () => store.getState()
const layout = new SubChannelService()
const { black: secondChannelBizType } = SubChannelBizType

test('a list brings groups, rooms and the room of the banned, or takes that away', () => {
  const rooms = [
    { secondChannelId: 11, secondChannelName: '大厅' },
    { secondChannelId: 12, secondChannelBizType },
  ]
  const groups = [
    { groupId: 0, secondChannelList: rooms },
    { groupId: 3, secondChannelList: [{ secondChannelId: 13, secondChannelBizType }] },
  ]
  layout.updateSubChannelInfo('5', groups, { 11: { secondChannelName: '新大厅' } })
  expect(selectSecondChannelIdsByFid(state(), 5)).toEqual([11, 12, 13])
  expect(selectSubChannelInfoById(state(), 11)).toMatchObject({ secondChannelName: '新大厅' })
  expect(selectFirstChannelById(state(), 5)).toMatchObject({ blackSubChannelId: 13 })

  layout.updateSubChannelInfo(5, [{ groupId: 0, secondChannelList: rooms.slice(0, 1) }])
  expect(selectFirstChannelById(state(), 5)?.blackSubChannelId).toBeUndefined()
})

test('whoever is in a room that is deleted leaves it before it is forgotten', async () => {
  store.dispatch(channelSlice.actions.hasEnterChannel({ firstChannelId: 5, secondChannelId: 11 }))
  const left: unknown[] = []
  getSingleInstance(StreamServices).subscribe('EXIT_SUB_CHANNEL_HANDLE', (fid) =>
    left.push([fid, selectSubChannelInfoById(state(), 11)?.secondChannelName]),
  )
  const service = new ChildChannelServices()
  vi.mocked(userHttp.post).mockResolvedValueOnce({ error: 403 } as ApiEnvelope)
  await service.deleteSecondChannel(5, 11)
  expect(selectSecondChannelIdsByFid(state(), 5)).toEqual([11])

  vi.mocked(userHttp.post).mockResolvedValueOnce({ error: 0 } as ApiEnvelope)
  await service.deleteSecondChannel(5, 11)
  expect(left).toEqual([[5, '大厅']])
  expect(selectSecondChannelIdsByFid(state(), 5)).toEqual([])
  expect(selectSubChannelInfoById(state(), 11)).toBeUndefined()
})

test('rooms that are loaded again as they are change nothing', () => {
  const { actions, reducer } = subChannelSlice
  const load = (state: ReturnType<typeof reducer> | undefined, name: string) =>
    reducer(
      state,
      actions.upsertManySubChannel([
        { secondChannelId: 1, topPeopleList: [{ uid: 7 }] },
        { secondChannelId: 2, secondChannelName: name },
      ]),
    )
  const first = load(undefined, '大厅')
  expect(load(first, '大厅')).toBe(first)
  const renamed = load(first, '前厅')
  expect(renamed.entities[1]).toBe(first.entities[1])
  expect(renamed.entities[2]?.secondChannelName).toBe('前厅')
})
