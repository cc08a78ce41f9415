import { beforeEach, expect, test, vi } from 'vitest'
import { callHost, type BrowserWindow as FakeWindow } from '../testing/electron'
import { broadcast } from '../window-bus/window-broadcast'
import { BaseWindow } from '../windows/base-window'
import { LoginWindow } from './login-window'

vi.mock('electron', () => import('../testing/electron'))
vi.mock('../logs/logger', () => ({ logger: { info() {}, error() {} } }))
vi.mock('../store/storage', () => ({ storage: new Map([['loginInfo', {}]]) }))

beforeEach(() => broadcast.answerPages())

test.each([
  [{ short_token: { uid: 7 } }, { isSuccess: true, payload: { short_token: { uid: 7 } } }],
  [{}, { isSuccess: false, isCancel: false, payload: { data: '登录失败，请稍后再试' } }],
])('a sign-in with %j is answered as it was taken', async (payload, expected) => {
  const dialog = new LoginWindow(new BaseWindow('mainWindow', { name: 'mainWindow' }))
  const window = dialog.window as unknown as FakeWindow
  window.emit('ready-to-show')
  const result = dialog.showLogin()
  await vi.waitFor(() => expect(window.isShown).toBe(true))
  await callHost(window.webContents, '@broadcast/message/channel', [
    { type: 'onLoginSuccess', payload, invokeId: '', isInvoke: false },
  ])
  expect(await result).toMatchObject(expected)
})
