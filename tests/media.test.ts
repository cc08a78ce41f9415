import { createHash } from 'node:crypto'
import { readFileSync } from 'node:fs'
import type { Page } from 'playwright-core'
import { expect, vi } from 'vitest'
import { lin, xia } from '../local/platform/seeds/people'
import { go } from './harness/go'
import { test } from './harness/test'

const CHANNEL = 6100002
const SNAPSHOTS = 7200001
const UPLOADS = '/pcgapi/ordnc/messaging/usermanager/upload/uploadPic'

async function openSnapshots(page: Page) {
  await go(page, `${CHANNEL}/${SNAPSHOTS}`)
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

test('pictures and videos arrive as they were chosen, and one video plays at a time', async ({
  platform,
  signIn,
}) => {
  const page = await signIn(lin)
  await openSnapshots(page)
  const upload = await platform.control.hold(UPLOADS)
  const shown = page.locator('#MessageList [aria-label="查看图片"]')
  const before = await shown.count()
  await chooseFiles(page, ['dusk.jpg', 'leaf.png', 'lake.jpg', 'sailing.mp4'])
  // They stand in the list at once.
  await expect.poll(() => shown.count()).toBe(before + 3)
  const sizes = [
    [434, 217],
    [60, 40],
    [420, 280],
  ]
  await expect.poll(async () => (await boxes(page)).slice(-3)).toEqual(sizes)
  await upload()
  // The local files give way to the platform's copies.
  const sources = () =>
    shown
      .locator('img')
      .evaluateAll((pictures) =>
        (pictures as HTMLImageElement[]).slice(-3).map(({ src }) => src.split(':')[0]),
      )
  await expect.poll(sources).toEqual(['http', 'http', 'http'])
  expect((await boxes(page)).slice(-3)).toEqual(sizes)
  const newest = page.locator('#MessageList [data-id]').last()
  await expect.poll(() => newest.getAttribute('data-status')).toBe('success')

  const reader = await signIn(xia)
  await openSnapshots(reader)
  await newest.locator('video').waitFor()
  expect((await boxes(reader)).slice(-3)).toEqual(sizes)

  const fetched = () => platform.requests('/video')
  expect(await fetched()).toEqual([])
  const videos = reader.locator('#MessageList video[preload=none]')
  const isPaused = (index: number) =>
    videos.nth(index).evaluate((video) => (video as HTMLVideoElement).paused)
  const start = reader.getByRole('button', { name: '播放视频' })
  expect(await start.count()).toBe(2)
  await start.first().click()
  await expect.poll(() => isPaused(0)).toBe(false)
  // It counts as playing before it has asked for anything.
  await expect.poll(fetched).not.toEqual([])
  await start.click()
  await expect.poll(() => isPaused(1)).toBe(false)
  await expect.poll(() => isPaused(0)).toBe(true)
})

test('an own GIF stays while its video is on its way', async ({ platform, signIn }) => {
  const page = await signIn(lin)
  await openSnapshots(page)
  const id = createHash('md5')
    .update(readFileSync(`${MEDIA}/dice.gif`))
    .digest('hex')
  const answer = await platform.control.hold(`/picture/${id}.gif/giflive2mp4`)
  await chooseFiles(page, ['dice.gif'])
  const own = page.getByRole('button', { name: '查看图片' }).last()
  await own.locator('video').waitFor({ state: 'attached' })
  expect(await own.locator('img').isVisible()).toBe(true)
  await answer()
})

test('the viewer steps, zooms and turns, and lets go of what is revoked', async ({
  platform,
  signIn,
}) => {
  const page = await signIn(lin)
  await openSnapshots(page)
  // The second click neither closes nor zooms what the first has opened.
  await page.locator('#MessageList [aria-label="查看图片"]').first().dblclick()
  const viewer = page.getByRole('dialog', { name: '查看图片' })
  const photo = viewer.getByRole('img')
  await photo.waitFor()
  const scale = viewer.locator('output')
  expect(await scale.textContent()).toBe('100%')
  await photo.hover()
  await page.mouse.wheel(0, -100)
  await expect.poll(() => scale.textContent()).toBe('120%')
  for (let turn = 0; turn < 8; turn++) await page.mouse.wheel(0, -400)
  await expect.poll(() => scale.textContent()).toBe('1000%')
  for (let turn = 0; turn < 8; turn++) await page.mouse.wheel(0, 400)
  await expect.poll(() => scale.textContent()).toBe('10%')
  await page.keyboard.press('ArrowRight')
  await expect.poll(() => photo.getAttribute('src')).toContain('lake.jpg')
  expect(await scale.textContent()).toBe('100%')
  await viewer.getByRole('button', { name: '向右旋转' }).click()
  const heightOf = async () => (await photo.boundingBox())?.height ?? Number.POSITIVE_INFINITY
  await expect.poll(heightOf).toBeLessThan(await page.evaluate(() => innerHeight))
  // A picture keeps how it was looked at, except that the button leaves it whole.
  await page.keyboard.press('ArrowLeft')
  await expect.poll(() => scale.textContent()).toBe('10%')
  await viewer.getByRole('button', { name: '上一张' }).click()
  await expect.poll(() => scale.textContent()).toBe('100%')
  await page.keyboard.press('ArrowRight')
  await expect.poll(() => photo.evaluate(({ style }) => style.rotate)).toBe('90deg')
  // A GIF plays as a video over the picture.
  for (let step = 0; step < 4; step++) await page.keyboard.press('ArrowRight')
  await expect
    .poll(() => viewer.locator('video').evaluate((video) => (video as HTMLVideoElement).paused))
    .toBe(false)
  // Past its last button Tab begins anew.
  for (let press = 0; press < 8; press++) {
    await page.keyboard.press('Tab')
    expect(await viewer.evaluate((place) => place.contains(document.activeElement))).toBe(true)
  }
  await page.keyboard.press('Escape')
  await viewer.waitFor({ state: 'detached' })
  // Whoever was writing goes on.
  expect(await page.locator(':focus').getAttribute('aria-label')).toBe('消息')

  const picture = page.locator('#MessageList [aria-label="查看图片"]').first()
  await picture.click()
  await photo.hover()
  await page.mouse.wheel(0, 400)
  await expect.poll(() => scale.textContent()).toBe('20%')
  await page.mouse.click(300, 600)
  await viewer.waitFor({ state: 'detached' })
  await picture.click()
  await viewer.waitFor()
  await go(page, `${CHANNEL}/7200002`)
  await viewer.waitFor({ state: 'detached' })
  await openSnapshots(page)

  const row = page.locator('#MessageList [data-id]:has([aria-label="查看图片"])').first()
  const id = await row.getAttribute('data-id')
  await row.getByRole('button', { name: '查看图片' }).click()
  await photo.waitFor()
  await platform.control.revokeMessage(id ?? '', xia)
  await page.getByText('该图片已被撤回').waitFor()
  await page.getByRole('button', { name: '我知道了' }).click()
  await viewer.waitFor({ state: 'detached' })
})

test('whoever looks at a pinned picture hears that it is revoked, and can look at it again', async ({
  platform,
  signIn,
}) => {
  const page = await signIn(xia)
  await openSnapshots(page)
  const row = page.locator('#MessageList [data-id]:has([aria-label="查看图片"])').first()
  const id = await row.getAttribute('data-id')
  // Messages have menus once the user's rights are known.
  await row.hover()
  await page.getByRole('toolbar', { name: '消息操作' }).waitFor()
  await row.getByRole('button', { name: '查看图片' }).click({ button: 'right' })
  await page.getByRole('menuitem', { name: '置顶' }).click()
  await page.getByRole('button', { name: '确认', exact: true }).click()
  await page.locator('[data-pinned]').waitFor()
  // The room's list begins below it.
  const posts = Array.from({ length: 30 }, () => ({ uid: lin, text: '起风了' }))
  await platform.control.postMessages(SNAPSHOTS, posts)
  await go(page, `${CHANNEL}/7200002`)
  await openSnapshots(page)
  await page.getByRole('button', { name: '置顶消息', exact: true }).click()
  const pinned = page.getByRole('region', { name: '置顶消息' }).getByLabel('查看图片')
  await pinned.click()
  const viewer = page.getByRole('dialog', { name: '查看图片' })
  await viewer.getByRole('img').waitFor()
  await platform.control.revokeMessage(id ?? '', xia)
  await page.getByText('该图片已被撤回').waitFor()
  await page.getByRole('button', { name: '我知道了' }).click()
  await viewer.waitFor({ state: 'detached' })

  const revoked = page.locator(`#MessageList [data-id="${id}"]`, { hasText: '撤回了1条消息' })
  await vi.waitFor(async () => {
    await page.locator('#MessageList').evaluate((list) => list.scrollTo(0, 0))
    expect(await revoked.count()).toBe(1)
  })
  await pinned.click()
  await viewer.getByRole('img').waitFor()
  await platform.control.postMessages(SNAPSHOTS, [{ uid: lin, text: '风停了' }])
  await page.getByText('风停了').waitFor({ state: 'attached' })
  expect(await viewer.getByRole('img').count()).toBe(1)
})

test('files that a chat cannot take are refused with their reason', async ({ signIn }) => {
  const page = await signIn(lin)
  await openSnapshots(page)
  await chooseFiles(page, Array(21).fill('leaf.png'))
  await page.getByText('最多支持20张图片或视频').waitFor()
  await page.getByRole('button', { name: '我知道了' }).click()

  const input = page.getByRole('textbox', { name: '消息' })
  const paste = (size: number) =>
    input.evaluate((element, size) => {
      const clipboardData = new DataTransfer()
      const file = new File([new Uint8Array(size)], 'a.png', { type: 'image/png' })
      clipboardData.items.add(file)
      element.dispatchEvent(new ClipboardEvent('paste', { clipboardData, bubbles: true }))
    }, size)
  await paste(10 * 1024 * 1024 + 1)
  const preview = page.getByRole('dialog', { name: '发送图片' })
  await preview.getByText('只支持jpg、png、gif图片，最大不超过10M').waitFor()
  expect(await preview.getByRole('button', { name: '取消' }).count()).toBe(0)
  await preview.getByRole('button', { name: '我知道了' }).click()
  await preview.waitFor({ state: 'detached' })
  await paste(100)
  await preview.getByRole('button', { name: '发送', exact: true }).waitFor()
})

test('a sticker travels as its channel takes it', async ({ platform, signIn }) => {
  const page = await signIn(lin)
  // The browser asks for leave first, unless it has done so lately.
  const countUploads = async () =>
    (await platform.requests(UPLOADS)).filter(({ method }) => method === 'POST').length
  const before = await countUploads()
  for (const { room, uploads } of [
    { room: `${CHANNEL}/${SNAPSHOTS}`, uploads: before + 1 },
    { room: '6100001/7100003', uploads: before + 1 },
  ]) {
    await go(page, room)
    const rows = page.locator('#MessageList [data-id]')
    await rows.last().waitFor()
    await page.getByRole('button', { name: '表情', exact: true }).click()
    await page.getByRole('tab', { name: '已添加的表情' }).click()
    await page.getByRole('button', { name: '发送表情' }).first().click()
    await rows.last().getByAltText('表情').waitFor()
    await expect.poll(() => rows.last().getAttribute('data-status')).toBe('success')
    // An element of its own has no picture that the viewer or an upload knows.
    expect(await countUploads()).toBe(uploads)
  }
  const audits = await platform.requests('/japi/channel/pc/audit/seq')
  expect(audits.length).toBeGreaterThanOrEqual(2)
})
