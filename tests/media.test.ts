import type { Page } from 'playwright-core'
import { expect, vi } from 'vitest'
import { lin, xia } from '../local/platform/seeds/people'
import { test } from './harness/test'

const CHANNEL = 6100002
const SNAPSHOTS = 7200001

async function openSnapshots(page: Page) {
  await page.evaluate((path) => {
    location.hash = path
  }, `#/channel/${CHANNEL}/${SNAPSHOTS}`)
  await page.locator('#MessageList [data-id]').last().waitFor()
}

const boxes = (page: Page) =>
  page.locator('#MessageList [aria-label="查看图片"] > :first-child').evaluateAll((frames) =>
    frames.map((frame) => {
      const { width, height } = frame.getBoundingClientRect()
      return [Math.round(width), Math.round(height)]
    }),
  )

test('pictures have their size before they have come, and nothing moves when they do', async ({
  platform,
  signIn,
}) => {
  const page = await signIn(lin)
  const answer = await platform.control.hold('/picture')
  await openSnapshots(page)
  await expect
    .poll(async () => (await boxes(page)).slice(0, 3))
    .toEqual([
      [434, 217],
      [420, 280],
      [60, 40],
    ])
  const before = await boxes(page)
  await answer()
  // A phone's photo is the only one that its sender describes as it lies in the file.
  await vi.waitFor(async () => expect((await boxes(page))[4]).toEqual([210, 280]))
  expect((await boxes(page)).with(4, before[4] ?? [])).toEqual(before)
})

const MEDIA = 'local/platform/seeds/media'

async function chooseFiles(page: Page, names: string[]) {
  await page.getByRole('button', { name: '更多', exact: true }).last().click()
  const chooser = page.waitForEvent('filechooser')
  await page.getByRole('menuitem', { name: '上传图片/视频' }).click()
  await (await chooser).setFiles(names.map((name) => `${MEDIA}/${name}`))
}

test('pictures and videos arrive in the order in which they were chosen', async ({
  platform,
  signIn,
}) => {
  const page = await signIn(lin)
  await openSnapshots(page)
  const upload = await platform.control.hold('/pcgapi/ordnc/messaging/usermanager/upload/uploadPic')
  const shown = page.locator('#MessageList [aria-label="查看图片"]')
  const before = await shown.count()
  await chooseFiles(page, ['dusk.jpg', 'leaf.png', 'lake.jpg'])
  // They stand in the list at once.
  await expect.poll(() => shown.count()).toBe(before + 3)
  await upload()
  // The local files give way to the platform's copies.
  const sources = () =>
    shown
      .locator('img')
      .evaluateAll((pictures) =>
        (pictures as HTMLImageElement[]).slice(-3).map(({ src }) => src.split(':')[0]),
      )
  await expect.poll(sources).toEqual(['http', 'http', 'http'])

  const reader = await signIn(xia)
  await openSnapshots(reader)
  await expect
    .poll(async () => (await boxes(reader)).slice(-3))
    .toEqual([
      [434, 217],
      [60, 40],
      [420, 280],
    ])
})

test('the viewer steps, zooms and turns', async ({ signIn }) => {
  const page = await signIn(lin)
  await openSnapshots(page)
  await page.locator('#MessageList [aria-label="查看图片"]').first().click()
  const viewer = page.getByRole('dialog', { name: '查看图片' })
  const photo = viewer.getByRole('img')
  await photo.waitFor()
  const scale = viewer.locator('output')
  expect(await scale.textContent()).toBe('100%')
  await photo.hover()
  for (let turn = 0; turn < 40; turn++) await page.mouse.wheel(0, -400)
  await expect.poll(() => scale.textContent()).toBe('1000%')
  for (let turn = 0; turn < 80; turn++) await page.mouse.wheel(0, 400)
  await expect.poll(() => scale.textContent()).toBe('10%')
  await page.keyboard.press('ArrowRight')
  await expect.poll(() => photo.getAttribute('src')).toContain('lake.jpg')
  expect(await scale.textContent()).toBe('100%')
  await viewer.getByRole('button', { name: '向右旋转' }).click()
  await page.keyboard.press('Escape')
  await viewer.waitFor({ state: 'detached' })
})
