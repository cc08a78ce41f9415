import { afterEach, beforeEach, expect, test, vi } from 'vitest'

type Report = Record<string, unknown> & { e: Record<string, unknown> }

const posts: [address: string, reports: Report[]][] = []
const stored = new Map<string, string>()

beforeEach(() => {
  vi.useFakeTimers()
  vi.resetModules()
  posts.length = 0
  stored.clear()
  vi.stubGlobal('location', new URL('https://a.test/room/1?b=2'))
  vi.stubGlobal('document', { cookie: 'vrx_uid=7', referrer: 'https://a.test/from' })
  vi.stubGlobal('localStorage', {
    getItem: (key: string) => stored.get(key) ?? null,
    setItem: (key: string, value: string) => stored.set(key, value),
    removeItem: (key: string) => stored.delete(key),
    key: (index: number) => [...stored.keys()][index] ?? null,
    get length() {
      return stored.size
    },
  })
  vi.stubGlobal('fetch', async (address: string, { body }: { body: FormData }) => {
    posts.push([address, JSON.parse(String(body.get('multi')))])
  })
})
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

async function load(options: object = { url: 'all' }) {
  const { zvsub } = await import('./action-reports')
  zvsub.setOptions(options)
  return zvsub
}

test('without an address a report stays in the console; some have an address of their own', async () => {
  const log = vi.spyOn(console, 'log').mockImplementation(() => {})
  const zvsub = await load({})
  zvsub('click')
  expect(log).toHaveBeenCalledWith('@zvs', 'ZVS_ACTION', 'click')
  log.mockRestore()
  zvsub.setOptions({ url_edge: 'edge' })
  zvsub('click')
  zvsub('click', {}, { url: 'own' })
  zvsub('show_recom_video', {}, { url: 'own' })
  expect(posts.map(([address]) => address)).toEqual(['edge', 'own', 'edge'])
})

test('a report tells the action before it, and where its user is', async () => {
  const zvsub = await load()
  zvsub('first', { a: 1 }, { duration: 5, unknown: 1 })
  zvsub('second')
  const [first, second] = posts.map(([, [report]]) => report)
  expect(first).toMatchObject({ i: '7', u: '/room/1', ru: '/from', dur: 5, ac: 'first', ct: 'web' })
  expect(first?.e).toEqual({ a: 1, rac: '', dv: 2 })
  expect(first).not.toHaveProperty('unknown')
  expect(second?.e).toEqual({ rac: 'first', dv: 2 })
})

test('reports leave together once there are enough', async () => {
  const zvsub = await load()
  for (let count = 0; count < 4; count++) zvsub(`a${count}`, {}, {}, 'addsend', 3)
  expect(posts.map(([, reports]) => reports.length)).toEqual([3])
})

test('those of the kernel wait in the storage, for twenty of them or half a minute', async () => {
  const zvsub = await load({ url: 'all', url_ucp: 'kernel' })
  const report = () => zvsub('beat', { kernelFlag: true })
  for (let count = 0; count < 19; count++) report()
  expect(posts).toEqual([])
  report()
  report()
  zvsub('now', { kernelFlag: true, realTime: true })
  vi.advanceTimersByTime(30_000)
  expect(posts.map(([address, reports]) => [address, reports.length])).toEqual([
    ['kernel', 20],
    ['kernel', 1],
    ['kernel', 1],
  ])
  expect(posts[0]?.[1][0]?.e).not.toHaveProperty('kernelFlag')

  stored.set('vrx_kpl', JSON.stringify({ c: 0, e: 9e15, v: '"%"', r: 1 }))
  report()
  vi.advanceTimersByTime(60_000)
  expect(posts).toHaveLength(3)
})
