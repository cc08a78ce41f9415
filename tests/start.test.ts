import { expect } from 'vitest'
import { test } from './harness/test'

test('the main window opens, shows its page and answers a host call', async ({ app }) => {
  const window = await app.window('mainWindow')
  expect(await window.title()).toBe('Zerva频道')
  expect(await window.evaluate(() => api.getOsArch())).toContain(process.arch)
})

test('the application ends cleanly and starts again on its data', async ({ app }) => {
  await app.host(() => void setTimeout(() => process.kill(process.pid, 'SIGTERM')))
  expect(await app.ended()).toBe(0)
  await app.restart()
  await app.window('mainWindow')
})

test('a second start on the same data ends by itself and leaves the first alone', async ({
  app,
}) => {
  expect(await app.startAgain()).toBe(0)
  expect([...(await app.windows()).keys()]).toContain('mainWindow')
})

test('a start that can keep nothing ends as a failure', async ({ app }) => {
  expect(await app.startAgain(`--user-data-dir=${import.meta.filename}`)).toBe(1)
})
