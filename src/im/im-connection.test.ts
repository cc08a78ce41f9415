import { beforeEach, expect, test, vi } from 'vitest'
import { modalConfirm } from '../components/ConfirmDialog/modal-confirm'
import { myUserInfoSlice } from '../signin/my-user-info'
import { createStore } from '../start/create-store'
import { ImConnection } from './im-connection'
import { IM, IM_SDK_TYPE } from './im-constants'
import type { IMManager } from './im-manager'

vi.mock('../webapi/http', () => ({ userHttp: { get: async () => ({ error: 0, data: {} }) } }))
vi.mock('../components/ToastHost/notify', () => ({ notify() {} }))
vi.mock('../components/ConfirmDialog/modal-confirm', () => ({ modalConfirm: vi.fn() }))
vi.stubGlobal('window', new EventTarget())
vi.stubGlobal('api', {
  getLoginInfo: async () => user,
  sentryCaptureException() {},
  setNotifyDot() {},
  toggleTaskFlicker() {},
})
vi.stubGlobal('login', { getLoginInfo: async () => user })

const user = { token: 'token', uid: 1 }
const { store } = createStore()
const enter = vi.fn(async () => {})
const listeners = new Map<string, (event: object) => void>()
const tim = {
  imType: IM_SDK_TYPE.zim,
  on: (name: string, listener: (event: object) => void) => listeners.set(name, listener),
  login: enter,
}
const hearLine = (state: string) =>
  listeners.get(IM.EVENT.NET_STATE_CHANGE)?.({ __imType: IM_SDK_TYPE.zim, data: { state } })
const open = new Set<string>()

beforeEach(() => {
  vi.useFakeTimers()
  vi.mocked(modalConfirm).mockImplementation(({ content }) => {
    open.add(String(content))
    return () => open.delete(String(content))
  })
  store.dispatch(myUserInfoSlice.actions.updateLoginState(user))
})

test('a sign-in on a line that is down is told once, and repeated until both are over', async () => {
  const connection = new ImConnection(tim as unknown as IMManager)
  enter.mockRejectedValue(new Error())
  await connection.login()
  hearLine(IM.TYPES.NET_STATE_DISCONNECTED)
  await vi.advanceTimersByTimeAsync(10_000)
  expect([...open]).toEqual(['网络异常，连接聊天服务失败'])

  hearLine(IM.TYPES.NET_STATE_CONNECTED)
  expect(open.size).toBe(1)
  enter.mockResolvedValue()
  await vi.advanceTimersByTimeAsync(30_000)
  expect(open.size).toBe(0)
})

test('a sign-in elsewhere takes the chat away until its user is back', async () => {
  const { stateIM$ } = new ImConnection(tim as unknown as IMManager)
  hearLine(IM.TYPES.NET_STATE_CONNECTED)
  listeners.get(IM.EVENT.KICKED_OUT)?.({ data: { type: 'multipleAccount' } })
  await vi.waitFor(() => expect(stateIM$.value).toBe(0))
  listeners.get(IM.EVENT.SDK_READY)?.({})
  expect(stateIM$.value).toBe(1)
})
