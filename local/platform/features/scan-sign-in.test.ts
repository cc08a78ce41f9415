/*
 * Plays both sides of a sign-in by QR code: the client that polls for the result, and the person
 * who opens the page and answers on it. One platform with a temporary data directory serves all
 * tests. Each test begins with a fresh code in `scan`, which the helpers read when they are
 * called.
 */
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { type RunningPlatform, startPlatform } from '../platform'
import { webApiClient } from '../web-api-client'

const UID = 30010002
const dataDir = mkdtempSync(join(tmpdir(), 'scan-'))
let platform: RunningPlatform
let scan: { code: string; url: string }

beforeAll(async () => {
  platform = await startPlatform({ dataDir })
})
afterAll(async () => {
  // The platform is closed first, so that it no longer uses the directory when that is removed.
  await platform.close()
  rmSync(dataDir, { recursive: true })
})

const ask = (path: string, fields: object = {}) =>
  webApiClient(platform.addresses).post<typeof scan>(
    `/japi/app/scan/${path}`,
    { biz_type: '49', ...fields },
    { baseURL: platform.addresses.passport },
  )
/**
 * Gives only the error number: -4 before the page is opened, -5 after that, -2 when the code is of
 * no more use.
 */
const poll = async () => (await ask('auth', { code: scan.code })).error

/** What the person does on the page that the code leads to. */
const openPage = async () => (await fetch(`${pageAddress()}?scan_code=${scan.code}`)).text()
const pageAddress = () => platform.addresses.passport + scan.url
async function answer(answer: string, origin = platform.addresses.passport) {
  const reply = await fetch(pageAddress(), {
    method: 'POST',
    headers: { origin, referer: `${origin}/page` },
    body: new URLSearchParams({ scan_code: scan.code, uid: String(UID), answer }),
  })
  return reply.text()
}

beforeEach(async () => {
  // The platform runs in this process and prints the address of every new code, which would
  // clutter the output of the tests.
  vi.spyOn(process.stdout, 'write').mockReturnValue(true)
  scan = (await ask('code')).data ?? scan
  vi.restoreAllMocks()
})

test('a code signs in the account that was chosen on the phone, once', async () => {
  expect(await poll()).toBe(-4)
  expect(await openPage()).toContain('夏天的汽水')
  expect(await poll()).toBe(-5)
  // An answer sent from another origin must change nothing, which the next poll shows by still
  // giving -5.
  expect(await answer('confirm', 'http://elsewhere.test')).toContain('请在登录页面操作')
  expect(await poll()).toBe(-5)
  expect(await answer('confirm')).toContain('已确认登录')
  const signedIn = await ask('auth', { code: scan.code })
  expect(signedIn).toMatchObject({ error: 0, data: { short_token: { uid: UID, biz_type: 49 } } })
  // The poll before this one took the confirmed code, so the same code cannot open a second
  // session.
  expect(await poll()).toBe(-2)
  expect(await openPage()).toContain('二维码已失效')
})

test('a refused code is to be replaced', async () => {
  await openPage()
  expect(await answer('cancel')).toContain('已取消登录')
  expect(await poll()).toBe(-2)
})
