import { beforeEach, expect, test, vi } from 'vitest'
import type { ApiEnvelope } from '#common/webapi/types'
import { notify } from '../components/ToastHost/notify'
import { myUserInfoSlice } from '../signin/my-user-info'
import { createStore } from '../start/create-store'
import { userHttp } from '../webapi/http'
import { ImSignIn } from './im-sign-in'

vi.mock('../webapi/http', () => ({ userHttp: { get: vi.fn() } }))
vi.mock('../components/ToastHost/notify', () => ({ notify: vi.fn() }))
vi.stubGlobal('window', new EventTarget())
vi.stubGlobal('api', { toggleTaskFlicker() {}, setNotifyDot() {} })
vi.stubGlobal('login', { getLoginInfo: async () => store.getState().user.myUserInfo })

const { store } = createStore()
const useToken = (token: string, uid: number) =>
  store.dispatch(myUserInfoSlice.actions.updateLoginState({ token, uid }))

const askForSignature = vi.mocked(userHttp.get)
const signature = { error: 0, data: { uid: 'hash', sig: 'signature' } } as ApiEnvelope

const enter = vi.fn(async (_user: { shortToken: string }) => {})
const onFailed = vi.fn()
const tokensUsed = () => enter.mock.calls.map(([{ shortToken }]) => shortToken)
let signIn: ImSignIn

beforeEach(() => {
  vi.useFakeTimers()
  vi.clearAllMocks()
  askForSignature.mockResolvedValue(signature)
  useToken('first', 1)
  signIn = new ImSignIn(enter, onFailed)
})

test('a sign-in that is asked for twice runs once, and the newest token wins', async () => {
  const callbacks = [vi.fn(), vi.fn(), vi.fn()]
  let letIn = () => {}
  enter.mockReturnValueOnce(new Promise((resolve) => (letIn = resolve)))
  signIn.login(callbacks[0])
  await vi.advanceTimersByTimeAsync(0)
  signIn.login(callbacks[1])
  useToken('second', 1)
  const settled = signIn.login(callbacks[2])
  expect(tokensUsed()).toEqual(['first'])
  letIn()
  await settled
  expect(tokensUsed()).toEqual(['first', 'second'])
  expect(askForSignature).toHaveBeenCalledTimes(2)
  for (const callback of callbacks) expect(callback).toHaveBeenCalledExactlyOnceWith('hash')
  expect(signIn.state$.value).toBe(1)
})

test('whoever starts offline is signed in later, and told of it once', async () => {
  askForSignature.mockRejectedValueOnce(new Error()).mockRejectedValueOnce(new Error())
  const settled = signIn.login()
  await vi.advanceTimersByTimeAsync(60_000)
  await settled
  expect(tokensUsed()).toEqual(['first'])
  expect(notify).toHaveBeenCalledExactlyOnceWith('info', '查询登陆信息出错')
})

test('a server that was busy for a moment is asked again', async () => {
  const busy = { error: 500, msg: '系统繁忙', data: null } as ApiEnvelope
  askForSignature.mockResolvedValueOnce(busy).mockResolvedValueOnce(busy)
  const settled = signIn.login()
  await vi.advanceTimersByTimeAsync(60_000)
  await settled
  expect(tokensUsed()).toEqual(['first'])
  expect(notify).toHaveBeenCalledExactlyOnceWith('info', '系统繁忙')
})

test('nobody is signed in who leaves meanwhile', async () => {
  let answer = (_reply: ApiEnvelope) => {}
  askForSignature.mockReturnValueOnce(new Promise((resolve) => (answer = resolve)))
  const callback = vi.fn()
  const settled = signIn.login(callback)
  useToken('', 0)
  signIn.reset()
  answer(signature)
  await settled
  expect(enter).not.toHaveBeenCalled()
  expect(callback).not.toHaveBeenCalled()
})

test('a refusal is told once, and again to whoever tries himself; the next attempt may succeed', async () => {
  const refusal = { error: 1004, msg: '账号异常', data: null } as ApiEnvelope
  for (const callback of [undefined, undefined, () => {}]) {
    askForSignature.mockResolvedValueOnce(refusal)
    await signIn.login(callback)
  }
  expect(vi.mocked(notify).mock.calls.flat()).toEqual(['info', '账号异常', 'info', '账号异常'])
  enter.mockRejectedValueOnce('refused')
  await signIn.login()
  expect(onFailed).toHaveBeenCalledExactlyOnceWith('refused')
  expect(signIn.state$.value).toBe(0)
  await signIn.login()
  expect(signIn.state$.value).toBe(1)
})
