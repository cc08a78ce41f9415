import { afterEach, beforeEach, expect, test, vi } from 'vitest'

vi.mock('electron', () => import('../testing/electron'))

const answer = vi.fn(async () => Response.json({ error: 0, data: 1000 }))

beforeEach(() => {
  vi.stubGlobal('fetch', answer)
  vi.useFakeTimers({ now: 1_090_500 })
})
afterEach(() => vi.useRealTimers())

test('the server clock counts once it was read; until then each read asks again', async () => {
  const { getNowTimeInServer } = await import('./server-time')
  answer.mockRejectedValueOnce(new Error('no network'))
  expect(await getNowTimeInServer()).toBe(1090)

  expect(await Promise.all([getNowTimeInServer(), getNowTimeInServer()])).toEqual([1000, 1000])
  expect(answer).toHaveBeenCalledTimes(2)

  await vi.advanceTimersByTimeAsync(60_000)
  expect(await getNowTimeInServer()).toBe(1060)
  expect(answer).toHaveBeenCalledTimes(2)
})
