import type { Session } from 'electron'
import { expect, test, vi } from 'vitest'
import { LONG_AGO } from './passport-cookies'
import { dropPassportCookies, interceptRequest } from './passport-requests'

const disk = vi.hoisted(() => new Map<string, unknown>([['passportCookies', []]]))

vi.mock('electron', () => import('../testing/electron'))
vi.mock('../store/storage', () => ({
  storage: Object.assign(disk, { forget: (key: string) => disk.set(key, []) }),
}))
vi.mock('../logs/logger', () => ({ logger: { error() {} } }))

test('a sign-out ends a cookie that is still on its way to the browser', async () => {
  const onHeadersReceived = vi.fn()
  const set = vi.fn(() => new Promise<void>(() => {}))
  const webRequest = { onHeadersReceived, onBeforeSendHeaders() {} }
  const session = { webRequest, cookies: { set } } as unknown as Session
  interceptRequest(session)
  const responseHeaders = { 'Set-Cookie': ['a=1; Path=/; Max-Age=60'] }
  onHeadersReceived.mock.lastCall?.[1]({ url: 'https://passport.test/', responseHeaders }, () => {})
  dropPassportCookies(session)
  expect(set.mock.calls).toMatchObject([
    [{ name: 'a', value: '1' }],
    [{ name: 'a', path: '/', expirationDate: LONG_AGO }],
  ])
})
