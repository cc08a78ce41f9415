import { zlibSync } from 'fflate'
import type { Locator } from 'playwright-core'
import { expect } from 'vitest'
import { encode } from '#common/voice/signalling/codec'
import { loadModule } from '../scripts/page-module.mjs'
import { ShapeType, writeMovieEntity } from '../src/components/zv-svgaplayer/movie.js'
import type { SvgaPlayer as PlayerOfPages } from '../src/components/zv-svgaplayer/svga-player'
import type { StorageService as StorageOfPages } from '../src/store/storage-service'
import type * as Fields from './harness/controlled-field'
import type * as DateFields from './harness/date-fields'
import type * as Measuring from './harness/measuring'
import { test } from './harness/test'

declare const storageModule: { StorageService: typeof StorageOfPages }
declare const svga: { SvgaPlayer: typeof PlayerOfPages }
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
  await draw.press('Home')
  await keyboard.type('20270115')
  await draw.click()
  const later = page.getByRole('button', { name: '下个月' })
  const place = await later.boundingBox()
  await later.click()
  // Four weeks, and whoever goes on clicks in the same place.
  await day('2027年2月28日').waitFor()
  expect(await later.boundingBox()).toEqual(place)
  await keyboard.press('Escape')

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

test('an animation plays its rounds, a matte cuts its layer alone, and then all is cleared', async ({
  app,
}) => {
  const page = await app.window('mainWindow')
  await loadModule(page, 'src/components/zv-svgaplayer/svga-player.ts', 'svga')
  const colour = (r: number, g: number, b: number) => ({ fill: { r, g, b, a: 1 } })
  const layer = (imageKey: string, x: number, fill: object, matteKey = '') => {
    const rect = { x, width: 20, height: 20 }
    const shape = { type: ShapeType.RECT, rect, styles: fill }
    const transform = { a: 1, d: 1 }
    const frames = Array.from({ length: 10 }, () => ({ alpha: 1, transform, shapes: [shape] }))
    return { imageKey, matteKey, frames }
  }
  const movie = encode(writeMovieEntity, {
    params: { viewBoxWidth: 40, viewBoxHeight: 20, fps: 10, frames: 10 },
    images: { broken: Uint8Array.from([0x89, 0x50, 0x4e, 0x47, 0x0d]) },
    sprites: [
      layer('half.matte', 10, colour(0, 0, 1)),
      layer('red', 0, colour(1, 0, 0), 'half.matte'),
      layer('green', 30, colour(0, 1, 0)),
    ],
  })
  const played = await page.evaluate(
    async (file) => {
      const place = document.createElement('div')
      Object.assign(place.style, { width: '40px', height: '20px' })
      document.body.append(place)
      const play = (url: string) =>
        new Promise<object>((resolve) => {
          const player = new svga.SvgaPlayer(place)
          const frames: number[] = []
          const colours = () =>
            [5, 15, 25, 35].map((x) =>
              player.drawingCanvas?.getContext('2d')?.getImageData(x, 9, 1, 1).data.join(' '),
            )
          let start = 0
          let during: unknown
          player.play(url, {
            loops: 1,
            onInit() {
              start = performance.now()
            },
            onProcess(frame) {
              frames.push(frame)
              during = colours()
            },
            onError: (error) => resolve({ error: String(error) }),
            onFinished: () =>
              resolve({
                during,
                after: new Set(colours()).size,
                isInOrder: frames.every((frame, index) => frame > (frames[index - 1] ?? 0)),
                isEarly: performance.now() - start < 950,
              }),
          })
        })
      const results = [
        await play(`data:application/octet-stream;base64,${file}`),
        await play('data:,broken'),
      ]
      const surfaces = place.childElementCount
      place.remove()
      return { results, surfaces }
    },
    Buffer.from(zlibSync(movie)).toString('base64'),
  )
  const none = '0 0 0 0'
  expect(played).toEqual({
    results: [
      {
        during: [none, '255 0 0 255', none, '0 255 0 255'],
        after: 1,
        isInOrder: true,
        isEarly: false,
      },
      { error: expect.stringMatching(/./) },
    ],
    surfaces: 1,
  })
})
