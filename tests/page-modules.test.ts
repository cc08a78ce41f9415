import type { Locator } from 'playwright-core'
import { expect } from 'vitest'
import { loadModule } from '../scripts/page-module.mjs'
import type { StorageService as StorageOfPages } from '../src/store/storage-service'
import type * as Fields from './harness/controlled-field'
import type * as DateFields from './harness/date-fields'
import type * as Measuring from './harness/measuring'
import { test } from './harness/test'

declare const storageModule: { StorageService: typeof StorageOfPages }
declare const fields: typeof Fields
declare const dateFields: typeof DateFields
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

test('a date is typed, erased and picked, and only a whole one counts', async ({ app }) => {
  const page = await app.window('mainWindow')
  await loadModule(page, 'tests/harness/date-fields.tsx', 'dateFields')
  await page.evaluate(() => dateFields.showFields())
  const { keyboard } = page
  const reported = () => page.evaluate(() => dateFields.reported.splice(0))
  const isMarked = (field: Locator) => field.evaluate((input) => input.ariaInvalid === 'true')
  const day = (name: string) => page.getByRole('button', { name, exact: true })

  const draw = page.getByRole('textbox', { name: '开奖时间' })
  await draw.focus()
  await draw.press('Home')
  await keyboard.type('20240231')
  await keyboard.press('Backspace')
  expect(await draw.inputValue()).toBe('2024-02-3_ 13:05:09')
  await keyboard.press('Enter')
  expect([await isMarked(draw), await reported()]).toEqual([true, []])
  await keyboard.type('0')
  await keyboard.press('Enter')
  expect([await isMarked(draw), await reported()]).toEqual([false, ['2024-03-01 13:05:09']])
  await draw.click()
  await page.getByRole('textbox', { name: '时', exact: true }).fill('7')
  await day('2024年3月8日').click()
  expect([await draw.inputValue(), await reported()]).toEqual([
    '2024-03-08 07:05:09',
    ['2024-03-08 07:05:09'],
  ])

  const validity = page.getByRole('textbox', { name: '生效期' })
  await validity.click()
  expect(await day('2024年1月20日').isDisabled()).toBe(true)
  await validity.press('Home')
  await keyboard.type('20240121')
  // Escape closes the calendar alone, and what was typed is forgotten.
  await keyboard.press('Escape')
  expect(await validity.inputValue()).toBe('2024年01月10日')
  await keyboard.press('Home')
  await keyboard.type('20240121')
  await page.getByRole('heading', { name: '日期' }).click()
  expect([await isMarked(validity), await reported()]).toEqual([true, []])
  await validity.press('Home')
  await keyboard.type('20240119')
  await page.getByRole('heading', { name: '日期' }).click()
  expect([await isMarked(validity), await reported()]).toEqual([false, ['2024-01-19 00:00:00']])
})
