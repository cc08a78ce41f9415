import { expect } from 'vitest'
import { test } from './harness/test'

test('pages reach the platform under the addresses that the host was given', async ({
  app,
  platform,
}) => {
  const page = await app.window('mainWindow')
  const reached = await page.evaluate(async () => {
    const { MAIN_URL = '', PASSPORT_HOST = '' } = hostChannel.environment.config
    const answer = await fetch(`${MAIN_URL}/api/v1/timestamp`, { credentials: 'include' })
    return { MAIN_URL, PASSPORT_HOST, answer: await answer.json() }
  })
  const { main, passport } = platform.addresses
  expect(reached).toMatchObject({ MAIN_URL: main, PASSPORT_HOST: passport, answer: { error: 0 } })
  expect(Math.abs(reached.answer.data - Date.now() / 1000)).toBeLessThan(5)
})
