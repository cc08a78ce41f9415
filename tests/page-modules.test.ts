import { expect } from 'vitest'
import { loadModule } from '../scripts/page-module.mjs'
import type { StorageService as StorageOfPages } from '../src/store/storage-service'
import type * as Fields from './harness/controlled-field'
import type * as Measuring from './harness/measuring'
import { test } from './harness/test'

declare const storageModule: { StorageService: typeof StorageOfPages }
declare const fields: typeof Fields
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
    const refused = await storage.setItem('integer', 10n)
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

test('a space stays where it is typed, and counts once a word follows', async ({ app }) => {
  const page = await app.window('mainWindow')
  await loadModule(page, 'tests/harness/controlled-field.tsx', 'fields')
  await page.evaluate(() => fields.showField())
  const field = page.getByPlaceholder('频道名', { exact: true })
  await field.focus()
  await page.keyboard.type(' Night ')
  expect(await field.inputValue()).toBe(' Night ')
  await page.keyboard.type('Radio')
  expect(await field.inputValue()).toBe(' Night Radio')
  expect(await page.evaluate(() => fields.reported.slice(-6))).toEqual([
    'Night',
    'Night R',
    'Night Ra',
    'Night Rad',
    'Night Radi',
    'Night Radio',
  ])
})
