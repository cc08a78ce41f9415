import { expect, vi } from 'vitest'
import { loadModule } from '../scripts/page-module.mjs'
import type * as WebApi from '../src/webapi/http'
import type { Application } from './harness/application'
import { filesWith } from './harness/files-with'
import { test } from './harness/test'
import { look, whenVisible } from './harness/window-state'

declare const webApi: typeof WebApi

const UID = 30010001
const NOWHERE = 'http://127.0.0.1:9'

const loginInfo = async (app: Application) =>
  (await app.window('mainWindow')).evaluate(() => login.getLoginInfo())

test('a sign-in outlives the application, whatever the passport does, and is nowhere in clear', async ({
  start,
  platform,
}) => {
  const first = await start()
  const data = await platform.control.signIn(UID)
  const page = await first.window('mainWindow')
  expect(await page.evaluate(() => login.getToken())).toBe('')
  await page.evaluate((signInData) => login.loginSuccess(signInData), data)
  const secrets = [data.long_token, data.jwt_token, String(data.short_token.short_token)]
  await first.end()

  const { dataFolder } = first
  const restarts = [
    { expected: 'renewed' },
    { expected: 'kept', prepare: () => platform.control.failWithStatus('/app/getShortToken', 500) },
    {
      expected: 'kept',
      addresses: { ...platform.addresses, main: NOWHERE, pc: NOWHERE, passport: NOWHERE },
    },
  ]
  for (const { expected, prepare, addresses = platform.addresses } of restarts) {
    await prepare?.()
    const app = await start({ dataFolder, platform: { ...platform, addresses } })
    const { uid, token, jwt_token, short_token = '' } = await loginInfo(app)
    expect(uid).toBe(UID)
    expect(token).toContain(short_token)
    expect(secrets.includes(short_token)).toBe(expected === 'kept')
    secrets.push(short_token, jwt_token)
    await app.end()
  }
  expect(await platform.requests('/app/getShortToken')).toHaveLength(2)
  expect(await filesWith(dataFolder, secrets)).toEqual([])
})

test('a refused sign-in ends, and the main page hears of it', async ({ app, platform }) => {
  const page = await app.window('mainWindow')
  const data = await platform.control.signIn(UID)
  await platform.control.failWithError('/app/getShortToken', 902, '登录已过期')
  const tokens = await page.evaluate(async (signInData) => {
    const tokens: string[] = []
    hostChannel.on('@loginEvents/onLoginInfoChange', (_event, { token }) => tokens.push(token))
    await login.loginSuccess(signInData)
    await login.refreshToken()
    return tokens
  }, data)
  expect(tokens).toEqual([expect.stringContaining(`${UID}_`), ''])
})

test('whoever signs out is no longer seen in the chat, also right after a reload', async ({
  platform,
  signIn,
  signOut,
}) => {
  const page = await signIn(UID)
  const presence = () => platform.control.presence(UID)
  await vi.waitFor(async () => expect(await presence()).toBeTruthy())
  await page.reload()
  await signOut()
  await vi.waitFor(async () => expect(await presence()).toBeFalsy())
})

test('a call that is refused for its token renews it and asks nobody to sign in', async ({
  app,
  platform,
}) => {
  const page = await app.window('mainWindow')
  await loadModule(page, 'src/webapi/http.ts', 'webApi')
  const data = await platform.control.signIn(UID)
  await page.evaluate((signInData) => login.loginSuccess(signInData), data)
  const path = '/japi/channel/pc/discussion/discover/search'
  await platform.control.failWithError(path, 902, '请先登录')
  await page.evaluate((path) => webApi.http.post(path, { page: 1, word: '桌游', type: 3 }), path)
  await vi.waitFor(async () => {
    const { token } = await loginInfo(app)
    expect(token).toContain(`${UID}_`)
    expect(token).not.toContain(data.short_token.short_token)
  })
  expect(await look(app, 'loginBox')).toMatchObject({ isVisible: false })
})

test('the sign-in window answers once the sign-in counts, or that it was closed', async ({
  app,
  platform,
}) => {
  const main = await app.window('mainWindow')
  const dialog = await app.window('loginBox')
  const showLogin = () =>
    main.evaluate(async () => ({
      ...(await login.showLogin()),
      info: await login.getLoginInfo(),
    }))

  const cancelled = showLogin()
  await whenVisible(app, 'loginBox', true)
  await dialog.evaluate(() => api.closeWindow())
  expect(await cancelled).toMatchObject({ isSuccess: false, isCancel: true, payload: {} })

  const succeeded = showLogin()
  await whenVisible(app, 'loginBox', true)
  const data = await platform.control.signIn(UID)
  await dialog.evaluate((payload) => {
    const { loginBox } = channelBridge
    return loginBox?.windowBroadcast.sendMessage('onLoginSuccess', { ...payload })
  }, data)
  const { long_token, ...known } = data
  const answer = await succeeded
  expect(answer).toMatchObject({ isSuccess: true, payload: known, info: { isRenewable: true } })
  expect(JSON.stringify(answer)).not.toContain(long_token)
})

test('pages reach the passport like its own pages, and its cookies are stored for them', async ({
  app,
  platform,
  signOut,
}) => {
  const page = await signOut()
  await loadModule(page, 'src/webapi/http.ts', 'webApi')
  const { passport } = platform.addresses
  const data = await platform.control.signIn(UID)
  const { long_token } = data
  const ask = (path: string) =>
    page.evaluate(
      async ({ path, baseURL, data }) => {
        const { error, msg } = await webApi.http.post(path, data, { baseURL })
        return { error, msg }
      },
      { path, baseURL: passport, data: { long_token, biz_type: '49' } },
    )
  const cookies = (name = 'vrx_ltoken') =>
    app.host(({ electron }, name) => electron.session.defaultSession.cookies.get({ name }), name)
  // Another site of the platform has left its own in the same place.
  await app.host(
    ({ electron }, url) =>
      electron.session.defaultSession.cookies.set({ url, name: 'vrx_did', value: '5' }),
    passport,
  )

  expect(await ask('/app/getShortToken')).toEqual({ error: 0, msg: '' })
  const [request] = (await platform.requests('/app/getShortToken')).slice(-1)
  expect(request?.headers.referer).toBe(`${passport}/`)
  expect(await cookies()).toMatchObject([
    { value: long_token, sameSite: 'no_restriction', secure: true },
  ])
  const signInAndOut = (known: typeof data) =>
    page.evaluate(async (known) => {
      await login.loginSuccess(known)
      await login.logout()
    }, known)
  await signInAndOut(data)
  await vi.waitFor(async () => expect(await cookies()).toEqual([]))

  // An earlier version of the application noted no cookies.
  const { hostname: domain } = new URL(passport)
  const place = { url: `https://${domain}/`, domain, path: '/', secure: true }
  await app.host(({ electron }, cookie) => electron.session.defaultSession.cookies.set(cookie), {
    ...place,
    name: 'vrx_ltoken',
    value: '7',
  })
  expect(await cookies()).toHaveLength(1)
  await signInAndOut(await platform.control.signIn(UID))
  expect(await cookies()).toEqual([])
  expect(await cookies('vrx_did')).toHaveLength(1)
})
