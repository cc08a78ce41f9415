import { mkdtempSync, readdirSync, rmSync, symlinkSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, expect, test } from 'vitest'
import { waitForLastBrowser } from './chromium'

const folder = mkdtempSync(join(tmpdir(), 'last-browser-'))
afterAll(() => rmSync(folder, { recursive: true }))

test('a browser that was killed before the machine got another name holds nobody up', async () => {
  symlinkSync(`earlier-name-${process.pid}`, join(folder, 'SingletonLock'))
  await waitForLastBrowser(folder)
  expect(readdirSync(folder)).toEqual([])
})
