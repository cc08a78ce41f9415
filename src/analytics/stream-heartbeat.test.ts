import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { baseStreamDot } from './stream-heartbeat'

interface Beat {
  ps: number
  hc: number
  p: string | 0
  i: number | string
  wt?: number
  e: Record<string, unknown>
}

const beats: Beat[] = []
let answer = async () => '{"error":0,"data":{"interval":30000}}'
const phases = () => beats.map(({ ps }) => ps)
const pass = (milliseconds: number) => vi.advanceTimersByTimeAsync(milliseconds)

beforeEach(() => {
  vi.useFakeTimers()
  beats.length = 0
  vi.stubGlobal('document', { cookie: '' })
  vi.stubGlobal('fetch', async (_url: string, { body }: { body: string }) => {
    beats.push(...JSON.parse(new URLSearchParams(body).get('m') ?? ''))
    return new Response(await answer())
  })
})
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

const start = () => {
  const dot = baseStreamDot({ ct: 'web', uid: 7, env: 1, r_type: 0 })
  dot.onReady({ type: 1, surl: 'https://a.test', vt: '' })
  return dot
}

test('beats come as often as the server wants, until the end, which tells the time', async () => {
  const dot = start()
  await pass(65_000)
  expect(beats.map(({ ps, hc }) => [ps, hc])).toEqual([
    [1, 60_000],
    [2, 30_000],
    [2, 30_000],
  ])
  expect(dot.getpid()).toMatch(/^web-[a-z\d]{6}\d{13}$/)
  dot.onComplete()
  expect(beats.at(-1)).toMatchObject({ ps: 5, wt: 65_000, e: { r_type: 0, ltime: 5000 } })
  expect(dot.getpid()).toBe(0)
  dot.onComplete()
  await pass(200_000)
  expect(phases()).toEqual([1, 2, 2, 5])
})

test.each(['{"error":0,"data":{"interval":0}}', 'no JSON'])(
  'the answer %s leaves the pace as it was',
  async (text) => {
    answer = async () => text
    const dot = start()
    await pass(119_000)
    expect(phases()).toEqual([1, 2])
    dot.dispose()
  },
)

test('an answer to an ended watch starts nothing', async () => {
  answer = async () => {
    await new Promise((resolve) => setTimeout(resolve, 1000))
    return '{"error":0,"data":{"interval":10}}'
  }
  const dot = start()
  dot.sendps5()
  await pass(300_000)
  expect(phases()).toEqual([1, 5])
  expect(beats[1]?.e.ltime).toBeNull()
  expect(dot.getpid()).not.toBe(0)
})

test('another user begins a watch of his own', async () => {
  answer = async () => ''
  const dot = start()
  const pid = dot.getpid()
  vi.stubGlobal('document', { cookie: 'vrx_uid=8' })
  await pass(60_000)
  expect(beats.map(({ ps, i }) => [ps, i])).toEqual([
    [1, 7],
    [5, 7],
    [1, '8'],
  ])
  expect(beats[2]?.p).not.toBe(pid)
  dot.dispose()
})
