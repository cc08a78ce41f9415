import { expect } from 'vitest'
import type { StorageService as StorageOfPages } from '../src/store/storage-service'
import type * as Measuring from './harness/measuring'
import { loadModule } from './harness/page-module'
import { test } from './harness/test'

declare const storageModule: { StorageService: typeof StorageOfPages }
declare const measuring: typeof Measuring

test('stored values outlive their page until they expire', async ({ app }) => {
  const page = await app.window('mainWindow')
  const load = () => loadModule(page, 'src/store/storage-service.ts', 'storageModule')

  await load()
  await page.evaluate(async () => {
    const storage = new storageModule.StorageService()
    await storage.setItem('lasting', { opTime: 7 })
    await storage.setItem('expired', 'old', 0)
  })
  await page.reload()
  await load()
  const read = await page.evaluate(async () => {
    const storage = new storageModule.StorageService()
    const databases = (await indexedDB.databases()).map(({ name }) => name)
    const lasting = await storage.getItem('lasting', {})
    const [value, error] = await storage.getItem('expired', 'default')
    const again = await storage.getItem('expired', 'default')
    const refused = await storage.setItem('function', () => {})
    return { databases, lasting, value, error: String(error), again, isRefused: !!refused[1] }
  })
  expect(read).toEqual({
    databases: expect.arrayContaining(['zv-channel-storage']),
    lasting: [{ opTime: 7 }],
    value: 'default',
    error: 'Error: 缓存已过期',
    again: ['default'],
    isRefused: true,
  })
})

test('an element is measured out of sight, and one without height ends as 0', async ({ app }) => {
  const page = await app.window('mainWindow')
  await loadModule(page, 'tests/harness/measuring.ts', 'measuring')
  const measured = await page.evaluate(async () => {
    const { calcComponentHeight, createElement } = measuring
    const before = document.body.childElementCount
    const text = createElement('div', {}, '一二三四五六七八九十')
    const heights = [
      await calcComponentHeight(text, 400),
      await calcComponentHeight(text, 80),
      await calcComponentHeight(createElement('div'), 80),
    ]
    return { heights, left: document.body.childElementCount - before }
  })
  expect(measured).toEqual({ heights: [20, 40, 0], left: 0 })
})
