import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import { mergeConfiguration } from '../config/merge'
import type { SignatureInput } from '../engines/sign'
import { createHttpClient } from './http-client'
import type { HttpRequestConfig } from './types'

const environment = { config: mergeConfiguration({ system: 'linux' }), version: '1.6.4' }
const hooks = {
  getToken: async () => 'token',
  getJwtToken: async () => 'jwt',
  getDeviceID: async () => '02:42:AC:11:00:02',
  generateAuth: vi.fn(async (_input: SignatureInput) => ({ aid: 'a', time: 7, auth: 'signed' })),
  onNeedLogin: vi.fn(),
  showToast: vi.fn(),
}
const { http, jsonp } = createHttpClient(() => environment, {}, hooks)

const answer = vi.fn(async (_request: Request) => Response.json({ error: 0, data: 'done' }))
const sent = () => answer.mock.calls.map(([request]) => request)

beforeEach(() => {
  vi.stubGlobal('fetch', (url: string, init: RequestInit) => answer(new Request(url, init)))
  vi.useFakeTimers()
})
afterEach(() => {
  vi.useRealTimers()
  vi.clearAllMocks()
})

/** What arrives, and what was signed of it. */
async function send(config: HttpRequestConfig) {
  await http(config)
  const request = sent().at(-1) as Request
  const [signed] = hooks.generateAuth.mock.lastCall ?? []
  const headers = Object.fromEntries(request.headers)
  return {
    url: request.url,
    cache: request.cache,
    credentials: request.credentials,
    headers,
    signed,
    body: await request.text(),
  }
}

describe('a request', () => {
  const due = { ver: '1.6.4', 'user-device': btoa('02:42:AC:11:00:02|1.6.4') }
  const tokens = { token: 'token', 'jwt-token': 'jwt' }
  const signature = { aid: 'a', time: '7', auth: 'signed' }
  const form = { 'content-type': 'application/x-www-form-urlencoded; charset=UTF-8' }

  test.each<[string, HttpRequestConfig, { headers?: object; [part: string]: unknown }]>([
    [
      'goes to the PC API with everything that is due',
      { url: '/a/b', params: { sid: 1 } },
      {
        url: 'https://pcapi.zerva.example/a/b?sid=1',
        headers: { ...due, ...tokens, ...signature },
        signed: { path: 'a/b', queryJson: '{"sid":1}', bodyJson: '{}', env: 'master' },
        credentials: 'same-origin',
      },
    ],
    [
      'is signed with the token that its form carries',
      { method: 'POST', url: '/a', data: { x: 1, y: null }, tokenInBody: true },
      {
        headers: { ...due, ...tokens, ...signature, ...form },
        body: 'x=1&token=token',
        signed: { path: 'a', queryJson: '{}', bodyJson: '{"x":1,"token":"token"}', env: 'master' },
      },
    ],
    [
      'keeps an address with a token out of the cache',
      { url: '/a', useWebApi: true, baseURL: 'https://elsewhere.test' },
      {
        url: 'https://www.zerva.example/a?token=token',
        cache: 'no-store',
      },
    ],
    [
      'goes without tokens',
      { url: '/a', withToken: false, tokenInBody: true },
      {
        url: 'https://pcapi.zerva.example/a',
        headers: { ...due, ...signature },
      },
    ],
    [
      'takes tokens of its own',
      { url: '/a', inlineToken: { token: 'own', jwtToken: 'own jwt' } },
      {
        headers: { ...due, ...signature, token: 'own', 'jwt-token': 'own jwt' },
      },
    ],
    [
      'takes no tokens of its own without a JWT',
      { url: '/a', inlineToken: { token: 'own', jwtToken: '' } },
      {
        headers: { ...due, ...signature, ...tokens },
      },
    ],
    [
      'goes unsigned',
      { url: '/a', withPcAuth: false, headers: { VER: '0', more: '1' } },
      {
        headers: { ...due, ...tokens, more: '1' },
      },
    ],
    [
      'carries its signature in the query and cookies to the passport',
      {
        method: 'post',
        url: '/a',
        baseURL: 'https://passport.zerva.example',
        injectAuthToQuery: true,
      },
      {
        url: 'https://passport.zerva.example/a?aid=a&time=7&auth=signed',
        credentials: 'include',
      },
    ],
    [
      'is signed by its path alone when it goes to a full address',
      { url: 'https://www.zerva.example/a/b', params: { sid: 1 } },
      {
        url: 'https://www.zerva.example/a/b?sid=1',
        headers: { ...due, ...tokens, ...signature },
        signed: { path: 'a/b', queryJson: '{"sid":1}', bodyJson: '{}', env: 'master' },
      },
    ],
    [
      'tells a stranger nothing',
      { url: 'https://elsewhere.test/a?b=1', tokenInBody: true, injectAuthToQuery: true },
      {
        url: 'https://elsewhere.test/a?b=1',
        headers: due,
      },
    ],
  ])('%s', async (_name, config, expected) => {
    const request = await send(config)
    const { headers = request.headers, ...others } = expected
    expect(request).toMatchObject(others)
    expect(request.headers).toEqual(headers)
  })
})

test('only what is read and written is signed; the rest carries empty fields', async () => {
  await http.put('/a', { x: 1 })
  await http.delete('/a')
  const fields = ['aid', 'time', 'auth'].map((name) => sent()[0]?.headers.get(name))
  expect(fields).toEqual(['', '0', ''])
  expect(sent()[1]?.headers.get('auth')).toBe('')
  expect(hooks.generateAuth).not.toHaveBeenCalled()
})

describe('a reply', () => {
  const reply = (body: BodyInit | null, status = 200) =>
    answer.mockResolvedValueOnce(new Response(body, { status }))
  const json = (body: unknown) => reply(JSON.stringify(body))

  test('becomes an envelope', async () => {
    json({ error: 5, message: 'read first', msg: 'read later', data: [1], innerData: 'more' })
    expect(await http.get('/a')).toMatchObject({
      error: 5,
      message: 'read first',
      msg: 'read first',
      data: [1],
      innerData: 'more',
      originResponse: { status: 200, data: { msg: 'read later' } },
    })
    json({ error: 902, msg: 'x', data: { secret: 1 } })
    expect(await http.get('/a')).toMatchObject({ error: 902, msg: 'x', data: null })
    expect(hooks.onNeedLogin.mock.calls).toEqual([['token']])
    for (const body of ['', '[1]', '{}']) {
      reply(body)
      expect(await http.get('/a')).toMatchObject({ error: 0, msg: '', data: null })
    }
    json({ error: 0, data: [{ tags: null }] })
    const { data } = await http.get<{ tags?: string[] }[]>('/a')
    expect(data?.map(({ tags = [] }) => tags)).toEqual([[]])
    reply('bytes')
    const { originResponse } = await http.get('/a', { responseType: 'blob' })
    expect(await (originResponse.data as Blob).text()).toBe('bytes')
  })

  test.each([
    [{ error: 0 }, { showToast: true }, ['success', '操作成功']],
    [{}, { showSuccessToastOnly: true, successToast: '已保存' }, ['success', '已保存']],
    [{ error: 5 }, { showSuccessToastOnly: true }, undefined],
    [{ error: 0 }, { showErrorToastOnly: true }, undefined],
    [{ error: 5, msg: '太长' }, { showErrorToastOnly: true }, ['error', '太长']],
    [{ error: 5, message: '太长' }, { showToast: true }, ['error', '请求失败']],
    [{ error: 5 }, { showToast: true, errorToast: '没有保存' }, ['error', '没有保存']],
    [{ error: 5 }, {}, undefined],
  ])('%j with %j shows %j', async (body, options, toast) => {
    json(body)
    await http.post('/a', {}, { options })
    expect(hooks.showToast.mock.lastCall).toEqual(toast)
  })

  test('that is none fails the call without a toast', async () => {
    const options = { showToast: true }
    reply('{"error":0}', 500)
    await expect(http.get('/a', { options })).rejects.toThrow('status code 500: /a')
    reply('<html>token=secret</html>')
    await expect(http.get('/a', { options })).rejects.toThrow(/^The reply is not JSON$/)
    expect(hooks.showToast).not.toHaveBeenCalled()
  })

  test('may be a configuration file, which is asked for without tokens or signature', async () => {
    for (const text of [
      'ZVConfigCallback({"error":0,"data":[1]});',
      '{"error":"0","data":[1]}',
      '{"data":[1]}\n',
    ]) {
      reply(text)
      expect(await jsonp('/a.json')).toMatchObject({ error: 0, data: [1] })
    }
    expect([...(sent()[0]?.headers.keys() ?? [])]).toEqual(['user-device', 'ver'])
    for (const text of ['', 'ZVConfigCallback(', 'null']) {
      reply(text)
      await expect(http.jsonp('/a.json')).rejects.toThrow('The reply')
    }
  })
})

describe('equal requests', () => {
  /** The signature differs from one second to the next. */
  const sign = () =>
    hooks.generateAuth.mockImplementation(async () => ({ aid: '', time: Date.now(), auth: '' }))

  test('that are on their way together are sent once', async () => {
    sign()
    const config = { options: { distinct: true, showToast: true } }
    const [one, other] = await Promise.all([
      http.post('/a', { x: 1 }, config),
      http.post('/a', { x: 1 }, config),
      http.post('/a', { x: 2 }, config),
      http.post('/a', { x: 1, file: new Blob(['1']) }, { ...config, dataType: 'form-multipart' }),
      http.post('/a', { x: 1, file: new Blob(['2']) }, { ...config, dataType: 'form-multipart' }),
    ])
    expect(one).toBe(other)
    expect(sent()).toHaveLength(4)
    expect(hooks.showToast).toHaveBeenCalledTimes(4)
    await http.post('/a', { x: 1 }, config)
    expect(sent()).toHaveLength(5)
  })

  test('are sent again after a failure', async () => {
    const config = { options: { distinct: true } }
    answer.mockRejectedValueOnce(new TypeError('fetch failed'))
    await expect(http.get('/a', config)).rejects.toThrow('fetch failed')
    expect(await http.get('/a', config)).toMatchObject({ data: 'done' })
  })

  test('that follow each other closely wait for the last one', async () => {
    const config = { options: { debounce: 300 } }
    const replies = [http.get('/a', config)]
    await vi.advanceTimersByTimeAsync(200)
    replies.push(http.get('/a', config))
    await vi.advanceTimersByTimeAsync(200)
    expect(sent()).toHaveLength(0)
    await vi.advanceTimersByTimeAsync(100)
    expect(await Promise.all(replies)).toMatchObject([{ data: 'done' }, { data: 'done' }])
    expect(sent()).toHaveLength(1)
  })
})

test('a request is given up after its time', async () => {
  vi.stubGlobal('fetch', (_url: string, { signal }: { signal: AbortSignal }) => {
    return new Promise((_, reject) => signal.addEventListener('abort', () => reject(signal.reason)))
  })
  const reply = expect(http.get('/a', { options: { timeout: 5000 } })).rejects.toThrow('aborted')
  await vi.advanceTimersByTimeAsync(5000)
  await reply
  await expect(http.get('/a', { timeout: 1 })).rejects.toThrow('timeout')
})

test('a client made from another has no hooks but those it is given', async () => {
  const plain = http.create({ headers: { more: '1' } })
  await plain.get('/a')
  const device = btoa('10000000000000000000000000000001|1.6.4')
  expect(Object.fromEntries(sent()[0]?.headers ?? [])).toEqual({
    more: '1',
    ver: '1.6.4',
    'user-device': device,
  })
})
