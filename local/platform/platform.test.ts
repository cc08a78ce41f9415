import { mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { get } from 'node:http'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, beforeAll, describe, expect, test, vi } from 'vitest'
import { WebSocket } from 'ws'
import { WEB_IM_PATH } from '#common/im/protocol'
import type { HttpRequestConfig } from '#common/webapi/types'
import { generateAuth } from '../engines/sign'
import { control } from './control-client'
import { drawEmblem } from './emblem'
import { readPictureFormat } from './picture-format'
import { type RunningPlatform, startPlatform } from './platform'
import { asSent } from './signin/passwords'
import { signedInClient, webApiClient } from './web-api-client'

const UID = 30010001
const APPLICATION = 'https://app.zvpages.test'
const UPLOAD = '/pcgapi/ordnc/messaging/usermanager/upload/uploadPic'

const dataDir = mkdtempSync(join(tmpdir(), 'platform-'))
let platform: RunningPlatform
let orders: ReturnType<typeof control>

const start = async () => {
  platform = await startPlatform({ dataDir })
  orders = control(platform.addresses.main)
}
beforeAll(start)
afterAll(async () => {
  await platform.close()
  rmSync(dataDir, { recursive: true })
})

const signIn = async () => `${(await orders.signIn(UID)).short_token.short_token}`
const client = { ver: '1.6.4', 'user-device': btoa('device|1.6.4') }
const timestamp = (headers?: HeadersInit) =>
  fetch(`${platform.addresses.main}/api/v1/timestamp`, { headers: { ...client, ...headers } })
const errorOf = async (answer: Response) => ((await answer.json()) as { error: number }).error

async function upload(token: string, file: Buffer): Promise<Response> {
  const form = new FormData()
  form.append('token', token)
  form.append('file', new Blob([new Uint8Array(file)]), 'picture.png')
  return fetch(platform.addresses.pc + UPLOAD, { method: 'POST', body: form })
}

test('only the application may read answers from a page', async () => {
  const preflight = (origin: string) =>
    fetch(`${platform.addresses.pc}/japi/channel`, {
      method: 'OPTIONS',
      headers: { origin, 'access-control-request-headers': 'ver,jwt-token' },
    })
  const allowed = await preflight(APPLICATION)
  expect(allowed.status).toBe(204)
  expect(Object.fromEntries(allowed.headers)).toMatchObject({
    'access-control-allow-origin': APPLICATION,
    'access-control-allow-credentials': 'true',
    'access-control-allow-headers': 'ver,jwt-token',
  })
  for (const answer of [
    await preflight('https://elsewhere.test'),
    await timestamp({ origin: 'https://elsewhere.test' }),
    await timestamp(),
  ]) {
    expect([...answer.headers.keys()].filter((name) => name.startsWith('access-'))).toEqual([])
  }
})

test('a host answers to its own name only', async () => {
  const ask = (host: string) =>
    new Promise((resolve, reject) => {
      get(platform.addresses.main, { headers: { host } }, ({ statusCode }) =>
        resolve(statusCode),
      ).on('error', reject)
    })
  const { host, port } = new URL(platform.addresses.main)
  expect(await ask(host)).toBe(404)
  expect(await ask(`rebound.example:${port}`)).toBe(421)
})

describe('orders of a test', () => {
  test('spoil the next calls of a path, and no more', async () => {
    await orders.failWithStatus('/api/', 503, 2)
    expect((await timestamp()).status).toBe(503)
    expect((await timestamp()).status).toBe(503)

    await orders.delay('/api/', 60)
    await orders.failWithError('/api/', 902, '请先登录')
    const asked = performance.now()
    expect(await (await timestamp()).json()).toEqual({ error: 902, msg: '请先登录', data: null })
    expect(performance.now() - asked).toBeGreaterThan(55)

    await orders.cutAnswer('/api/')
    const cut = await timestamp()
    expect(cut.status).toBe(200)
    await expect(cut.text()).rejects.toThrow()

    expect(await errorOf(await timestamp())).toBe(0)

    const letGo = await orders.hold('/api/')
    await orders.hold('/api/')
    const held = [timestamp(), timestamp()]
    await letGo()
    expect((await Promise.all(held)).map(({ status }) => status)).toEqual([200, 200])
  })

  test('come from no page', async () => {
    const answer = await fetch(`${platform.addresses.main}/local/control/reset`, {
      method: 'POST',
      headers: { origin: APPLICATION },
    })
    expect(await errorOf(answer)).not.toBe(0)
  })
})

test.each([
  ['of a foreign page', WEB_IM_PATH, '403'],
  ['to nowhere', '//', '404'],
])('a socket %s is refused', async (_name, path, status) => {
  const socket = new WebSocket(platform.addresses.main.replace('http', 'ws') + path, {
    origin: 'https://elsewhere.test',
  })
  const refusal = new Promise((_, reject) => socket.once('error', reject))
  await expect(refusal).rejects.toThrow(status)
})

describe('signed requests', () => {
  const path = 'japi/any/path'
  const fields = { sid: 7100002, empty: '', list: [3, 1], filter: { name: '鹿', on: true } }
  const plain = (name: string, value: string) => ({ [name]: value })
  const nested = new URLSearchParams([
    ['filter[on]', 'true'],
    ['filter[name]', '鹿'],
    ['list[]', '3'],
    ['list[]', '1'],
    ['sid', '7100002'],
    ['empty', ''],
  ])
  const asTexts = new URLSearchParams({
    ...plain('sid', '7100002'),
    ...plain('list', '[3,1]'),
    ...plain('filter', '{"name":"鹿","on":true}'),
  })
  const multipart = new FormData()
  for (const [name, value] of asTexts) multipart.append(name, value)
  multipart.append('file', new Blob(['bytes']), 'notes.txt')
  const json = new Blob([JSON.stringify(fields)], { type: 'application/json' })

  function send(signed: object, { query = '', body }: { query?: string; body?: BodyInit }) {
    const texts = JSON.stringify(signed)
    const input = body ? { queryJson: '{}', bodyJson: texts } : { queryJson: texts, bodyJson: '{}' }
    const { aid, time, auth } = generateAuth({ path, env: 'master', ...input })
    return fetch(`${platform.addresses.pc}/${path}?${query}`, {
      method: body ? 'POST' : 'GET',
      headers: { aid, time: String(time), auth },
      body,
    }).then(errorOf)
  }

  test.each([
    ['unsigned', {}, 401],
    ['without a version', { ver: undefined }, 400],
    ['of another version than their device', { ver: '1.6.3' }, 400],
  ])('are refused %s', async (_name, headers, error) => {
    const sent = JSON.parse(JSON.stringify({ ...client, ...headers }))
    const answer = await fetch(`${platform.addresses.passport}/app/logout`, {
      method: 'POST',
      headers: sent,
    })
    expect(await errorOf(answer)).toBe(error)
  })

  // The path has no route, so a signature that fits leads to 404.
  test.each([
    ['query', { query: `${nested}` }],
    ['form', { body: nested }],
    ['form with records as texts', { body: asTexts }],
    ['JSON', { body: json }],
    ['multipart', { body: multipart }],
  ])('fit the fields of a %s', async (_name, request) => {
    expect(await send({ ...fields, file: {} }, request)).toBe(404)
    expect(await send({ ...fields, sid: 7100003 }, request)).toBe(401)
    expect(await send({ ...fields, token: 'added later' }, request)).toBe(401)
  })

  test.each<[string, HttpRequestConfig]>([
    ['query', { params: fields }],
    ['form', { method: 'post', data: { ...fields, none: null } }],
    ['form as text', { method: 'post', data: 'sid=7100002&name=%E9%B9%BF' }],
    ['JSON', { method: 'post', data: fields, dataType: 'json' }],
    ['multipart', { method: 'post', data: fields, options: { useMultipart: true } }],
    ['body of a PUT', { method: 'put', data: fields }],
    ['nothing', { method: 'delete' }],
  ])('are made by the client for a %s', async (_name, request) => {
    const http = webApiClient(platform.addresses)
    await expect(http({ ...request, url: `/${path}` })).rejects.toThrow('status code 404')
  })
})

test('an uploaded picture is found under its address in every size, also after a restart', async () => {
  const picture = drawEmblem('any', 60, 40)
  expect(await errorOf(await upload('nobody', picture))).toBe(902)
  const token = await signIn()
  expect(await errorOf(await upload(token, Buffer.from('no picture')))).toBe(400)
  const { data } = (await (await upload(token, picture)).json()) as { data: { url: string } }
  expect(data).toMatchObject({ width: 60, height: 40, size: picture.length, fileType: 'png' })

  const port = new URL(platform.addresses.main).port
  await platform.close()
  await start()
  const url = data.url.replace(port, new URL(platform.addresses.main).port)
  const read = async (address: string) => {
    const answer = await fetch(address)
    expect(answer.headers.get('content-type')).toMatch(/^image/)
    return Buffer.from(await answer.arrayBuffer())
  }
  expect((await read(url)).equals(picture)).toBe(true)
  expect(readPictureFormat(await read(`${url}/rs198`))).toMatchObject({ width: 60, height: 40 })
  // A phone's photo lies on its side in its file.
  const photo = `${platform.addresses.main}/picture/tower.jpg`
  expect(readPictureFormat(await read(photo))).toMatchObject({ width: 800, height: 600 })
  expect(readPictureFormat(await read(`${photo}/rs198`))).toMatchObject({ width: 198, height: 264 })
  expect((await fetch(`${url}/rs5000`)).status).toBe(404)
  expect(await errorOf(await upload(token, picture))).toBe(0)
})

test('a video is let in once, by whom it was permitted, and plays from anywhere in it', async () => {
  const UPLOADS = '/pcgapi/ordnc/messaging/usermanager/upload'
  const { http } = await signedInClient(platform.addresses, UID)
  const permit = await http.post(`${UPLOADS}/getVodUploadToken`, { file: 'a.mp4' })
  const { credentials, record_id } = permit.data as {
    credentials: { token: string }
    record_id: string
  }
  const file = Buffer.from('0000ftypisom and so on')
  const send = async (signature: string) => {
    const form = new FormData()
    form.append('signature', signature)
    form.append('file', new Blob([file]), 'a.mp4')
    const address = `${platform.addresses.main}/local/videos`
    return (await fetch(address, { method: 'POST', body: form })).json()
  }
  expect(await send('foreign')).toMatchObject({ error: 400 })
  const { data: commit } = (await send(credentials.token)) as { data: object }
  expect(await send(credentials.token)).toMatchObject({ error: 400 })

  const saving = { record_id, media_commit: JSON.stringify(commit) }
  const other = await signedInClient(platform.addresses, UID + 1)
  expect(await other.http.post(`${UPLOADS}/saveVideo`, saving)).toMatchObject({ error: 400 })
  const { data: saved } = await http.post(`${UPLOADS}/saveVideo`, saving)
  const { url } = (saved as { video: { stream: { origin: { url: string } } } }).video.stream.origin

  await platform.close()
  await start()
  const path = new URL(url).pathname
  const part = await fetch(platform.addresses.main + path, { headers: { range: 'bytes=4-7' } })
  expect([part.status, part.headers.get('content-type')]).toEqual([206, 'video/mp4'])
  expect(await part.text()).toBe('ftyp')
})

test('a signed-in device renews its token until it signs out', async () => {
  const baseURL = platform.addresses.passport
  const http = webApiClient(platform.addresses)
  const device = { long_token: (await orders.signIn(UID)).long_token, biz_type: '47' }
  const renewed = await http.post('/app/getShortToken', device, { baseURL })
  expect(renewed.originResponse.headers['set-cookie']).toContain('; Domain=127.0.0.1;')
  expect(renewed).toMatchObject({
    error: 0,
    data: { short_token: { uid: UID, biz_type: 47 }, long_token: device.long_token },
  })
  await http.post('/app/logout', device, { baseURL })
  expect(await http.post('/app/getShortToken', device, { baseURL })).toMatchObject({ error: 902 })
})

test('tokens count until they expire, and only those of one device together', async () => {
  const signIn = async () => {
    const { short_token, jwt_token } = await orders.signIn(UID)
    return { token: `${UID}_47_${short_token.short_token}_1_5`, jwtToken: jwt_token }
  }
  const [one, other] = [await signIn(), await signIn()]
  const call = async (inlineToken: HttpRequestConfig['inlineToken']) => {
    const config = { inlineToken, baseURL: platform.addresses.main }
    return (await webApiClient(platform.addresses).get('/api/v1/timestamp', config)).error
  }
  expect(await call(one)).toBe(0)
  expect(await call({ ...one, jwtToken: other.jwtToken })).toBe(902)
  vi.useFakeTimers({ now: Date.now() + 2 * 60 * 60 * 1000, toFake: ['Date'] })
  expect(await call(one)).toBe(902)
  vi.useRealTimers()
})

test('the request log names fields and holds none of their values', async () => {
  const token = await signIn()
  await upload(token, drawEmblem('any', 60, 40))
  await fetch(`${platform.addresses.passport}/app/login?code=483920`, {
    method: 'POST',
    body: new URLSearchParams({ password: 'hunter2', '{"mistaken":"type"}': '' }),
  })
  const log = readFileSync(join(dataDir, 'requests.log'), 'utf8')
  const lines = log.trimEnd().split('\n')
  expect(JSON.parse(lines.at(-1) ?? '')).toMatchObject({
    host: 'passport',
    method: 'POST',
    path: '/app/login',
    query: ['code'],
    body: ['password', '?'],
    status: 404,
  })
  for (const secret of [token, '483920', 'hunter2', 'mistaken']) expect(log).not.toContain(secret)
})

test('a restart takes the last ports again, unless somebody else has them', async () => {
  const lastAddresses = platform.addresses
  const other = await startPlatform({ dataDir: `${dataDir}/other`, lastAddresses })
  expect(Object.values(other.addresses)).not.toContain(lastAddresses.pc)
  await other.close()
  await platform.close()
  platform = await startPlatform({ dataDir, lastAddresses })
  expect(platform.addresses).toEqual(lastAddresses)
})

test('a damaged state file is set aside and the platform starts from the seed', async () => {
  await platform.close()
  writeFileSync(join(dataDir, 'state.json'), '{"version":1,"state":{"acc')
  const stderr = vi.spyOn(process.stderr, 'write').mockReturnValue(true)
  await start()
  expect(stderr).toHaveBeenCalledWith(expect.stringContaining('damaged'))
  stderr.mockRestore()
  expect(await signIn()).toBeTruthy()
  const aside = readdirSync(dataDir).find((name) => name.startsWith('state.json.unreadable'))
  expect(readFileSync(join(dataDir, aside ?? ''), 'utf8')).toContain('{"acc')
})

test('accounts whose password was lost with the secrets have the new one', async () => {
  await platform.close()
  rmSync(join(dataDir, 'secrets.json'))
  await start()
  const password = asSent(platform.access.account.password)
  const account = { areaCode: '86', phoneNum: '13800000001', password, biz_type: '49' }
  const { addresses } = platform
  const baseURL = addresses.passport
  const answer = await webApiClient(addresses).post('/app/loginCheck3', account, { baseURL })
  expect(answer).toMatchObject({ error: 0 })
})
