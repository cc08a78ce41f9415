import { expect } from 'vitest'
import type { http as HttpOfPages } from '../src/webapi/http'
import { loadModule } from './harness/page-module'
import { test } from './harness/test'

declare const pageHttp: { http: typeof HttpOfPages }

test('pages call the web API of the platform that the host was given', async ({
  app,
  platform,
}) => {
  const page = await app.window('mainWindow')
  await loadModule(page, 'src/webapi/http.ts', 'pageHttp')
  const reply = await page.evaluate(async ({ main }) => {
    const config = { baseURL: main, withToken: false }
    const { error, data } = await pageHttp.http.get<number>('/api/v1/timestamp', config)
    return { error, data }
  }, platform.addresses)
  expect(reply).toEqual({ error: 0, data: expect.closeTo(Date.now() / 1000, -1) })
  const request = (await platform.requests('/api/v1/timestamp')).find(
    ({ method }) => method === 'GET',
  )
  expect(request?.headers).toMatchObject({ ver: '1.6.4', aid: expect.any(String) })
})
