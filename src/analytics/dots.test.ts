import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { StreamDot } from './dot-record'

const sent: StreamDot[] = []
const servers: string[] = []
const stored = new Map<string, string>()
beforeEach(() => {
  vi.useFakeTimers({ now: 1_700_000_000_000 })
  vi.resetModules()
  sent.length = 0
  servers.length = 0
  stored.clear()
  vi.stubGlobal('location', new URL('zvpages://app/index.html'))
  vi.stubGlobal('document', { cookie: '', referrer: '', readyState: 'complete' })
  vi.stubGlobal('localStorage', {
    getItem: (key: string) => stored.get(key) ?? null,
    setItem: (key: string, value: string) => stored.set(key, value),
    removeItem: (key: string) => stored.delete(key),
  })
  vi.stubGlobal('fetch', async (address: string) => {
    const { host, searchParams } = new URL(address)
    servers.push(host)
    expect(searchParams.get('v')).toBe('1.5')
    sent.push(...JSON.parse(searchParams.get('m') ?? ''))
  })
})
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

test('a visit ends when half an hour passes without a dot', async () => {
  const { zvsub2 } = await import('./stream-dots')
  const minutes = (count: number) => vi.advanceTimersByTime(count * 60_000)
  zvsub2({ ac: 'a' })
  minutes(29)
  zvsub2({ ac: 'a' })
  minutes(31)
  zvsub2({ ac: 'a' })
  const [first, second, third] = sent.map(({ sid }) => sid)
  expect(first).toHaveLength(14)
  expect(second).toBe(first)
  expect(third).not.toBe(first)
})

test('dots tell the action before them and nothing that the server doesn’t know', async () => {
  const { zvsub2 } = await import('./stream-dots')
  zvsub2({ action_code: 'open', event_id: 1, type: 1, ot: 5, password: 'secret' })
  zvsub2({ ac: 'show', action_code: 'other', event_id: 3 })
  zvsub2({ ac: 'click' })
  expect(sent.map(({ ac, pac }) => [ac, pac])).toEqual([
    ['open', ''],
    ['show', 'open.1.1'],
    ['click', 'open.1.1'],
  ])
  expect(sent[0]).toMatchObject({ ot: Date.now(), ext: {} })
  expect(sent[0]).not.toHaveProperty('password')
})

test('a dot names device and version as its page has them, and how long that took to load', async () => {
  vi.stubGlobal('location', new URL('zvpages://app/index.html?DOTTOKEN=variant'))
  vi.stubGlobal('document', { cookie: 'vrx_did=shared; zv_did=own', readyState: 'complete' })
  vi.stubGlobal('pubVersion', '2.1')
  vi.stubGlobal('performance', { getEntriesByType: () => [{ loadEventStart: 420 }] })
  vi.stubGlobal('hostChannel', {
    environment: {
      config: { ZVSUB_URL: 'https://dots.test/', ZVSUB_EXPERIMENT_URL: 'https://variants.test/?a' },
    },
  })
  const { zvsub2 } = await import('./stream-dots')
  zvsub2({ ac: 'open', t: 7 })
  const dot = { d: 'own', ver: '2.1', t: 3, dur: 420 }
  expect(sent).toMatchObject([dot, { ...dot, iden: 'variant' }])
  expect(servers).toEqual(['dots.test', 'variants.test'])
})

test('what all dots share gives way to their own fields', async () => {
  const { zvsub2 } = await import('./stream-dots')
  zvsub2.setDefaultFields({ d: 'device', e: 3 })
  zvsub2.setDefaultExt({ page: 'home', place: 'top' })
  zvsub2({ ac: 'click', event_id: 1, ext: { place: 'list' } })
  expect(sent).toMatchObject([{ d: 'device', e: 1, ext: { page: 'home', place: 'list' } }])
})

test('the client’s dots say who did it, in which version', async () => {
  vi.stubGlobal('hostChannel', {
    environment: { version: '1.6.4', config: { DOT_CLIENT_TYPE: 'linux' } },
  })
  vi.stubGlobal('api', {
    getLoginInfo: async () => ({ did: 'device', uid: '7' }),
    getOsArch: async () => ['x64', '64'],
  })
  const { pczvsub } = await import('./pczvsub')
  await pczvsub({ ext: { lost: 1 } })
  await pczvsub({ action_code: '200500J02001', event_id: 2 })
  await pczvsub({ ac: '200500J02001', event_id: 10, ext: { _ct_type: 'own' } })
  expect(sent).toMatchObject([
    {
      d: 'device',
      i: 7,
      e: 2,
      t: 1,
      ext: { _pin_ver: '1.6.4', _ct_type: 'linux', _cpu_bit: '64' },
    },
    { e: 10, ext: { _ct_type: 'own' } },
  ])
  expect(sent).toHaveLength(2)
  expect(sent[1]?.ext).not.toHaveProperty('_cpu_bit')
})
