import type { Session } from 'electron'
import { expect, test, vi } from 'vitest'
import { defaults } from '#common/config/table'
import { dropPassportCookies, LONG_AGO } from '../signin/passport-cookies'
import { interceptRequest } from './web-requests'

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
  const url = `${defaults.PASSPORT_HOST}/`
  onHeadersReceived.mock.lastCall?.[1]({ url, responseHeaders }, () => {})
  dropPassportCookies(session)
  expect(set.mock.calls).toMatchObject([
    [{ name: 'a', value: '1' }],
    [{ name: 'a', path: '/', expirationDate: LONG_AGO }],
  ])
})

const SVG = { 'Content-Type': ['image/svg+xml; charset=utf-8'] }
const PARTS = { 'Content-Type': ['multipart/x-mixed-replace; boundary=part'] }
const ours = 'zvpages://app'

test.each([
  ['an SVG of a stranger', 'https://a.example/1', ours, SVG, true],
  ['one among the parts of his answer', 'https://a.example/1', ours, PARTS, true],
  ['another picture of his', 'https://a.example/1', ours, { 'content-type': ['image/png'] }, false],
  ['one in a page of his own', 'https://a.example/1', 'https://a.example', SVG, false],
  ['an icon of the platform', `${defaults.PUBLIC_PATH}1`, ours, SVG, false],
])(
  'the pages show no drawings of strangers: %s',
  async (_case, url, initiatorOrigin, responseHeaders, cancel) => {
    const onHeadersReceived = vi.fn()
    const webRequest = { onHeadersReceived, onBeforeSendHeaders() {} }
    interceptRequest({ webRequest } as unknown as Session)
    const details = { url, resourceType: 'image', initiatorOrigin, responseHeaders }
    const answer = await new Promise((resolve) => {
      onHeadersReceived.mock.lastCall?.[1](details, resolve)
    })
    expect(answer).toEqual(cancel ? { cancel } : {})
  },
)
