import { expect, vi } from 'vitest'
import { hashInLog } from '../local/platform/request-log'
import { loadModule } from '../scripts/page-module.mjs'
import type * as WebApi from '../src/webapi/http'
import { test } from './harness/test'
import { look } from './harness/window-state'

declare const webApi: typeof WebApi

const TIME = '/api/v1/timestamp'

test('host and pages call the web API as the user who signed in, and ask for a sign-in', async ({
  app,
  platform,
}) => {
  const page = await app.window('mainWindow')
  await loadModule(page, 'src/webapi/http.ts', 'webApi')
  const sentBy = async (path: string) => {
    const requests = await platform.requests(path)
    return requests.filter(({ method }) => method !== 'OPTIONS').at(-1)
  }
  const signedBy = ({ token, jwt_token }: { token: string; jwt_token: string }) => ({
    ver: '1.6.4',
    token: hashInLog(token),
    'jwt-token': hashInLog(jwt_token),
    aid: 'local',
    time: expect.stringMatching(/^\d+$/),
    auth: expect.stringMatching(/./),
  })

  const { before, now } = await page.evaluate(
    async (data) => {
      await login.loginSuccess(data)
      return { before: await login.getLoginInfo(), now: await login.refreshToken() }
    },
    await platform.control.signIn(30010001),
  )
  const byHost = await sentBy('/app/getShortToken')
  expect(byHost).toMatchObject({ host: 'passport', headers: signedBy(before) })
  const device = byHost?.headers['user-device'] ?? ''
  expect(atob(device)).toMatch(/.\|1\.6\.4$/)

  const askTime = () =>
    page.evaluate(async (url) => {
      const { error, data } = await webApi.http.get(url, { useWebApi: true })
      return { error, data }
    }, TIME)
  expect(await askTime()).toEqual({ error: 0, data: expect.closeTo(Date.now() / 1000, -1) })
  expect(await sentBy(TIME)).toMatchObject({
    host: 'main',
    query: ['token'],
    headers: { ...signedBy(now), 'user-device': device, 'cache-control': 'no-cache' },
  })

  await platform.control.failWithError(TIME, 902, '请先登录', 100)
  await vi.waitFor(async () => {
    expect(await askTime()).toEqual({ error: 902, data: null })
    // Opens once a new token has been refused as well.
    expect(await look(app, 'loginBox')).toMatchObject({ isVisible: true })
  })
})
