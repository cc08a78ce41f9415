import { expect, test, vi } from 'vitest'
import { mergeConfiguration } from '#common/config/merge'
import { createStore } from '../start/create-store'
import { readLasting } from './lasting-reads'

test('what a server never answers is asked for again', async () => {
  vi.useFakeTimers()
  createStore()
  const environment = { config: mergeConfiguration({ system: 'linux' }), version: '1.6.4' }
  vi.stubGlobal('hostChannel', { environment })
  vi.stubGlobal('login', { getToken: async () => 'token', getJwtToken: async () => '' })
  vi.stubGlobal('api', { getDeviceId: async () => 'device', generateAuth: async () => ({}) })
  vi.stubGlobal('window', new EventTarget())
  const fetch = vi.fn(async (_url: string, { signal }: { signal: AbortSignal }) => {
    if (fetch.mock.calls.length > 1) return Response.json({ error: 0, data: 'rooms' })
    return new Promise<never>((_, reject) =>
      signal.addEventListener('abort', () => reject(signal.reason)),
    )
  })
  vi.stubGlobal('fetch', fetch)
  const load = readLasting('rooms')
  await vi.advanceTimersByTimeAsync(17_000)
  expect(await load).toMatchObject({ data: 'rooms' })
  vi.useRealTimers()
})
