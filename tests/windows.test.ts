import { readFile } from 'node:fs/promises'
import { join } from 'node:path'
import { expect, vi } from 'vitest'
import { pageStore } from '../scripts/page-store.mjs'
import type { Application } from './harness/application'
import { closing } from './harness/closing'
import { test } from './harness/test'
import { look, whenVisible } from './harness/window-state'

const PICTURE =
  'data:image/png;base64,iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg=='

const clickTray = (app: Application, label: string) =>
  app.host(({ standIn }, text) => {
    const [tray] = standIn.trays
    if (tray?.contextMenu) standIn.clickItem(tray.contextMenu, text)
  }, label)

test('a closed main window waits in the tray, until its menu or the PC client shows it; the menu quits', async ({
  start,
}) => {
  const app = await start({ args: ['--os=windows'] })
  const main = await app.window('mainWindow')
  await main.evaluate(() => api.closeWindow())
  await whenVisible(app, 'mainWindow', false)
  await clickTray(app, '打开Zerva频道')
  expect(await look(app, 'mainWindow')).toMatchObject({ isVisible: true })

  await main.evaluate(() => api.minimumWindow())
  await main.evaluate(() => api.closeWindow())
  await whenVisible(app, 'mainWindow', false)
  expect(await app.startAgain('--os=windows', '--openType=pcclient')).toBe(0)
  await whenVisible(app, 'mainWindow', true)

  await clickTray(app, '退出')
  expect(await app.ended()).toBe(0)
  const log = await readFile(join(app.dataFolder, 'BizLog', 'default.log'), 'utf8')
  expect(log).toMatch(
    /^\[\d{4}-\d\d-\d\d \d\d:\d\d:\d\d\] \[info\] \(default\) 当前版本: 1\.6\.4\n/,
  )
  for (const line of ['app ready', 'init ok', 'Main run success', 'app not get lock']) {
    expect(log).toContain(`(default) ${line}\n`)
  }
})

test('closing the main window quits where the user wants that', async ({ app }) => {
  const main = await app.window('mainWindow')
  await main.evaluate(() => api.tray.toggleEnableQuitWhenClose(true))
  await closing(main, (page) => page.evaluate(() => api.closeWindow()))
  expect(await app.ended()).toBe(0)
  await app.restart()
})

test('a window stays maximised and on top when its page is loaded again, which knows it', async ({
  app,
}) => {
  const main = await app.window('mainWindow')
  const button = (name: string) => main.getByRole('button', { name, exact: true })
  await button('最大化').click()
  await button('置顶').click()
  await button('还原窗口').waitFor()
  await main.reload()
  await button('还原窗口').click()
  await button('最大化').waitFor()
  expect(await look(app, 'mainWindow')).toMatchObject({ isOnTop: true })
  await button('取消置顶').click()
  await button('置顶').waitFor()
  await vi.waitFor(async () =>
    expect(await look(app, 'mainWindow')).toMatchObject({ isOnTop: false }),
  )
})

test('the page knows when nobody sees it, also once it is loaded again, and how it comes back', async ({
  app,
}) => {
  const main = await app.window('mainWindow')
  const inStep = async (state: object) =>
    vi.waitFor(async () => {
      const { common } = await (await pageStore(main)).evaluate(({ getState }) => getState())
      expect(common.titleBar).toMatchObject(state)
    })
  await main.evaluate(() => api.closeWindow())
  await inStep({ isAppVisible: false, isWindowActive: false })
  await main.reload()
  await main.getByRole('button', { name: '最大化' }).waitFor({ state: 'attached' })
  await inStep({ isAppVisible: false, isWindowActive: false })
  await main.evaluate(() => api.showMainWindow())
  await inStep({ isAppVisible: true, isWindowActive: true })

  await main.getByRole('button', { name: '最大化', exact: true }).click()
  await inStep({ isMaximized: true })
  await main.evaluate(() => api.minimumWindow())
  await inStep({ isMinimize: true, isWindowActive: false })
  await main.reload()
  await inStep({ isMinimize: true, isWindowActive: false })
  await main.evaluate(() => api.showMainWindow())
  await main.getByRole('button', { name: '还原窗口' }).click()
  await inStep({ isMaximized: false, isMinimize: false })
})

test('a resized window keeps its centre', async ({ app }) => {
  const page = await app.window('createChannel')
  const before = await look(app, 'createChannel')
  expect(before).toMatchObject({ width: 576, height: 334 })
  await page.evaluate(() => api.resizeWindow({ width: 608, height: 502 }))
  expect(await look(app, 'createChannel')).toMatchObject({
    x: (before?.x ?? 0) - 16,
    y: (before?.y ?? 0) - 84,
    width: 608,
    height: 502,
  })
})

test('a channel that the user does not create after all answers null', async ({ app }) => {
  const main = await app.window('mainWindow')
  const created = main.evaluate(() => api.openCreateChannelDialog({ needBindPhone: true }))
  await whenVisible(app, 'createChannel', true)
  expect(await look(app, 'createChannel')).toMatchObject({ width: 576, height: 334 })
  const dialog = await app.window('createChannel')
  await dialog.getByRole('button', { name: '取消' }).click()
  expect(await created).toBeNull()
})

test('a main window that is kept on top does not cover the window that founds a channel', async ({
  app,
}) => {
  const main = await app.window('mainWindow')
  const dialog = await app.window('createChannel')
  const standsOnTop = (isOnTop: boolean) =>
    // Its page has taken its own size by then.
    vi.waitFor(async () =>
      expect(await look(app, 'createChannel')).toMatchObject({ width: 608, isOnTop }),
    )
  await main.getByRole('button', { name: '置顶', exact: true }).click()
  const created = main.evaluate(() => api.openCreateChannelDialog())
  await standsOnTop(true)
  await main.getByRole('button', { name: '取消置顶', exact: true }).click()
  await standsOnTop(false)
  await dialog.evaluate(() => api.closeWindow())
  await created
})

test('a picture comes back cropped, or empty when the user thinks better of it', async ({
  app,
}) => {
  const main = await app.window('mainWindow')
  const crop = () =>
    main.evaluate(
      (imageData) =>
        api.openImageCropper({ imageData, width: 1, height: 1, imageType: 'image/png' }),
      PICTURE,
    )

  const cropped = crop()
  expect(await look(app, 'image-cropper')).toMatchObject({ width: 608, height: 588 })
  await closing(await app.window('image-cropper'), (cropper) =>
    cropper.getByRole('button', { name: '确定' }).click(),
  )
  expect((await cropped).payload.imageData).toMatch(/^data:image\/png;base64,/)

  const cancelled = crop()
  await closing(await app.window('image-cropper'), (cropper) =>
    cropper.getByRole('button', { name: '取消' }).click(),
  )
  expect(await cancelled).toEqual({ payload: { imageData: '' } })

  const closed = crop()
  await closing(await app.window('image-cropper'), (cropper) =>
    cropper.evaluate(() => api.closeWindow()),
  )
  expect(await closed).toEqual({ payload: { imageData: '' } })
})

test('the main page gives the host a picture as a data URL', async ({ app }) => {
  const main = await app.window('mainWindow')
  const picture = await main.evaluate(
    async (url) => URL.createObjectURL(await (await fetch(url)).blob()),
    PICTURE,
  )
  const printed = main.waitForEvent('console', (line) => line.text().startsWith('dataURL'))
  const answer = await app.host(({ electron }, url) => {
    const channel = 'base-get-base64-by-url'
    for (const { webContents } of electron.BrowserWindow.getAllWindows()) {
      webContents.send(channel, { url })
    }
    return new Promise<Record<string, string>>((resolve) => {
      electron.ipcMain.once(channel, (_event, pictures) => resolve(pictures))
    })
  }, picture)
  expect(answer).toEqual({ [picture]: expect.stringMatching(/^data:image\/png;base64,/) })
  expect((await printed).text()).toBe(`dataURL ${answer[picture]}`)
})
