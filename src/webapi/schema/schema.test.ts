import { lastValueFrom, type Observable } from 'rxjs'
import { beforeEach, expect, test, vi } from 'vitest'
import { mergeConfiguration } from '#common/config/merge'
import { getUrl } from './addresses'
import { toResponse } from './schema-response'

const Room = { name: 'Room', fromJSON: (value: unknown) => ({ room: value }) }

test.each([
  ['another reply', { error: 5, msg: 'no', more: 1 }, String, { error: 5, msg: 'no', more: 1 }],
  ['a text', { data: { a: 1 }, more: 1 }, String, { error: 0, msg: '', data: '{"a":1}', more: 1 }],
  ['a list of numbers', { data: ['1', 2] }, Number, { error: 0, msg: '', data: [1, 2] }],
  ['the whole reply', { id: 3 }, Room, { error: 0, msg: '', id: 3, data: { room: { id: 3 } } }],
  ['nothing', { error: 0 }, { ...Room, nullable: true }, { data: { error: 0 } }],
  ['no value', { data: 1 }, { ...Room, name: 'Empty' }, { error: 0, msg: '' }],
  ['all of it', { data: 1, msg: 2 }, JSON, { data: 1, msg: 2 }],
])('a reply is read as %s', (_name, body, schema, response) => {
  expect(toResponse<unknown>(body, schema)).toEqual(response)
})

const environment = { config: mergeConfiguration({ system: 'linux' }), version: '1.6.4' }
const fetched = vi.fn(async (_address: string): Promise<Response> => Response.json({ data: '7' }))

beforeEach(() => {
  vi.stubGlobal('hostChannel', { environment })
  vi.stubGlobal('location', new URL('https://app.test/'))
  vi.stubGlobal('fetch', fetched)
  fetched.mockClear()
  vi.spyOn(console, 'log').mockImplementation(() => {})
  return () => {
    vi.restoreAllMocks()
    vi.unstubAllGlobals()
  }
})

test('addresses become whole, in the scheme of their page', () => {
  const { MAIN_URL, MAIN_PC_URL } = environment.config
  expect(getUrl('/a//b')).toBe(`${MAIN_PC_URL}/a/b`)
  expect(getUrl('a', true)).toBe(`${MAIN_URL}/a`)
  expect(getUrl('http://a.test//b')).toBe('https://a.test/b')
  expect(getUrl('http://a.test//b', false, 'zvpages://app/')).toBe('http://a.test/b')
  expect(getUrl('http://127.0.0.1:1//b')).toBe('http://127.0.0.1:1//b')
})

test('equal calls share a reply, but never a failure', async () => {
  const { httpClient } = await import('./http-client')
  const get = () => lastValueFrom(httpClient.get(Number, '/shared') as Observable<unknown>)
  fetched.mockRejectedValueOnce(new Error('offline'))
  expect(await get()).toEqual({})
  const seven = { error: 0, msg: '', data: 7 }
  expect(await Promise.all([get(), get()])).toEqual([seven, seven])
  expect(fetched).toHaveBeenCalledTimes(2)
  vi.useFakeTimers()
  const brief = () => lastValueFrom(httpClient.get(Number, '/brief', {}, { cacheTimeout: 100 }))
  for (const wait of [60, 60, 0]) {
    await brief()
    vi.advanceTimersByTime(wait)
  }
  vi.useRealTimers()
  expect(fetched).toHaveBeenCalledTimes(4)
  fetched.mockResolvedValueOnce(Response.json({ data: 'x' }))
  const strict = httpClient.get(Number, '/other', {}, { throwError: true })
  await expect(lastValueFrom(strict as Observable<unknown>)).rejects.toThrow('x is not Number')
})
