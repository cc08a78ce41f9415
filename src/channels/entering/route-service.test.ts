import { expect, test, vi } from 'vitest'
import { ask } from '../../components/ConfirmDialog/modal-confirm'
import { createStore } from '../../start/create-store'
import { userHttp } from '../../webapi/http'
import { RouteService } from './route-service'

const noAnswer = vi.hoisted(() => async () => undefined)
vi.mock('../../webapi/http', () => ({
  http: { get: noAnswer },
  userHttp: { get: vi.fn(noAnswer) },
}))
vi.mock('../../components/ConfirmDialog/modal-confirm', () => ({ ask: vi.fn(async () => 'ok') }))
vi.mock('../../analytics/stream-dots', () => ({ zvsub2() {} }))
vi.mock('../../im/tim-services', () => ({
  TimServices: class {
    updateChannelMessageCount() {}
  },
}))
vi.stubGlobal('api', { logToFile: vi.fn(), tray: { removeMsg: async () => {} } })

createStore()
const routes = new RouteService()

test('a room is only said to be missing from a list that has come', async () => {
  expect(await routes.judgeSecondChannelExists(6, 1)).toBe(true)
  vi.useFakeTimers()
  vi.mocked(userHttp.get).mockReturnValue(new Promise(() => {}))
  const judged = routes.judgeSecondChannelExists(7, 1)
  await vi.advanceTimersByTimeAsync(1500)
  expect(await judged).toBe(true)
  vi.useRealTimers()
  expect(ask).not.toHaveBeenCalled()

  const userSecondChannelList = [{ groupId: 0, secondChannelList: [{ secondChannelId: 1 }] }]
  const reply = { error: 0, data: { firstChannelId: 8, userSecondChannelList } }
  vi.mocked(userHttp.get).mockResolvedValue(reply as never)
  expect(await routes.judgeSecondChannelExists(8, 1)).toBe(true)
  expect(await routes.judgeSecondChannelExists(8, 2)).toBe(false)
  expect(await routes.judgeSecondChannelExists(8, 0)).toBe(false)
  expect(ask).toHaveBeenCalledTimes(2)
})
