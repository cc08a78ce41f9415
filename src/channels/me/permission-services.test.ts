import { beforeEach, expect, test, vi } from 'vitest'
import { LV1_CHANNEL_PERMISSION_POINT_NAMES as points } from '#common/permission-points'
import type { ApiEnvelope } from '#common/webapi/types'
import { createStore } from '../../start/create-store'
import { userLeft } from '../../store/per-user'
import { userHttp } from '../../webapi/http'
import { PermissionServices } from './permission-services'

vi.mock('../../webapi/http', () => ({ userHttp: { get: vi.fn() } }))

const { store } = createStore()
const flags = () => store.getState().permissionReducer
let service: PermissionServices
/** Answers the requests so far, by their order. */
let answers: ((body: object) => void)[]

beforeEach(() => {
  answers = []
  vi.mocked(userHttp.get).mockImplementation(
    () =>
      new Promise((resolve) =>
        answers.push((body) => resolve({ ...body, originResponse: { data: body } } as ApiEnvelope)),
      ),
  )
  service = new PermissionServices()
})

test('flags are those of the channel that was asked for last, and of nobody who has left', async () => {
  service.setLv1PermissionData(1)
  service.setLv1PermissionData(2)
  answers[1]?.({ error: 0, data: { firstPermissionList: [points.exit] } })
  await vi.waitFor(() => expect(service.check(points.exit)).toBe(true))
  answers[0]?.({ error: 0, data: { firstPermissionList: [points.more] } })
  await Promise.resolve()
  expect(flags().lv1ChannelPermissionData).toMatchObject({ exit: true, more: false })

  service.setLv1PermissionData(3)
  store.dispatch(userLeft())
  answers[2]?.({ error: 0, data: { firstPermissionList: [points.more] } })
  await Promise.resolve()
  expect(service.check(`${points.exit},${points.more}`)).toBe(false)
})

test('silence takes no right away from who has the channel open, and is told', async () => {
  const load = service.setLv1PermissionData(1)
  answers[0]?.({ error: 0, data: { firstPermissionList: [points.exit] } })
  expect(await load).toMatchObject({ error: 0 })
  vi.mocked(userHttp.get).mockRejectedValue(new Error('Offline'))
  expect(await service.setLv1PermissionData(1)).toBeUndefined()
  expect(service.check(points.exit)).toBe(true)
  await service.setLv1PermissionData(2)
  expect(service.check(points.exit)).toBe(false)
})

const granted = { permissionList: ['permission.chat.speak'], extFirstChannelId: 5, inside: 1 }

test.each([
  ['an answer', { error: 0, data: granted }, true],
  ['a refusal', { error: 10125, msg: '加入', data: null }, false],
  ['an answer without a code', { data: granted }, false],
])('%s about a sub-channel', async (_name, body, chatSpeak) => {
  const load = service.setLv2PermissionData(9)
  answers[0]?.(body)
  expect(await load).toMatchObject(body)
  expect(flags().lv2ChannelPermissionData).toMatchObject({ chatSpeak })
})

test('a look at another sub-channel leaves the flags alone', async () => {
  const visited = service.setLv2PermissionData(9)
  answers[0]?.({ error: 0, data: granted })
  await visited
  const looked = service.setLv2PermissionData(10, false, false)
  answers[1]?.({ error: 0, data: { ...granted, permissionList: [] } })
  await looked
  expect(flags().lv2ChannelPermissionData).toMatchObject({ chatSpeak: true })
})
