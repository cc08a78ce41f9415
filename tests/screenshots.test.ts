import type { Page } from 'playwright-core'
import { expect, vi } from 'vitest'
import { lin, ye } from '../local/platform/seeds/people'
import type { Application } from './harness/application'
import { go } from './harness/go'
import { test } from './harness/test'
import { look, whenVisible } from './harness/window-state'

const HALL = 7100002

async function enterHall(page: Page) {
  await go(page, `6100001/${HALL}`)
  await page.locator(`#MessageList [data-id^="${HALL}"]`).first().waitFor()
}

/** Acts as the person who selects a part of the screen, once he is asked to. */
const finish = (app: Application, outcome: 'ok' | 'error') =>
  vi.waitFor(() =>
    app.host((_context, outcome) => {
      const { createRequire } = process.getBuiltinModule('node:module')
      const engine = createRequire(`${process.env.ZV_LOCAL_ENGINES}/`)('./screenshots.cjs')
      return engine.finishCapture(outcome)
    }, outcome),
  )

const pressEscape = (app: Application) =>
  vi.waitFor(async () =>
    expect(await app.host(({ standIn }) => standIn.pressShortcut('Escape'))).toBe(true),
  )

test('a picture of the screen is shown to its taker first, then the room gets it', async ({
  app,
  signIn,
  meet,
}) => {
  const other = await meet(ye)
  const page = await signIn(lin)
  await Promise.all([enterHall(page), enterHall(other)])
  const pictures = other.locator('#MessageList').getByRole('img', { name: '图片' })
  const before = await pictures.count()

  await page.getByRole('button', { name: '截图', exact: true }).click()
  await finish(app, 'ok')
  await page.getByRole('img', { name: '要发送的图片' }).waitFor()
  await page.getByRole('button', { name: '发送', exact: true }).click()
  await vi.waitFor(async () => expect(await pictures.count()).toBe(before + 1))

  // A space would press the button of the last picture, if that had the focus.
  await page.keyboard.type('see here')
  expect(await page.getByRole('textbox', { name: '消息' }).textContent()).toBe('see here')
})

test('the window can keep out of the picture, and comes back after Escape or a failure', async ({
  app,
  signIn,
}) => {
  const page = await signIn(lin)
  await enterHall(page)
  const captureWithoutWindow = async () => {
    await page.getByRole('button', { name: '更多截图方式' }).click()
    // A hidden page may answer the click only when it is shown again.
    const chosen = page.getByRole('menuitem', { name: '隐藏当前窗口截图' }).click()
    await whenVisible(app, 'mainWindow', false)
    return { chosen }
  }
  const { chosen } = await captureWithoutWindow()
  // Whoever asks meanwhile doesn't bring the window into the picture.
  expect(await page.evaluate(() => api.screenshot())).toMatchObject({ type: 'isCapturing' })
  expect(await look(app, 'mainWindow')).toMatchObject({ isVisible: false })
  const told = page.getByText('取消截图').waitFor()
  await pressEscape(app)
  await Promise.all([chosen, told, whenVisible(app, 'mainWindow', true)])
  expect(await app.host(({ standIn }) => standIn.pressShortcut('Escape'))).toBe(false)

  const failing = await captureWithoutWindow()
  const toldOfFailure = page.getByText('截图失败').waitFor()
  await finish(app, 'error')
  await Promise.all([failing.chosen, toldOfFailure, whenVisible(app, 'mainWindow', true)])

  // By hotkey.
  await app.feedInput('keydown', { altKey: true, keycode: 30 })
  await app.feedInput('keyup', { altKey: true, keycode: 30 })
  await finish(app, 'ok')
  await page.getByRole('img', { name: '要发送的图片' }).waitFor()
})
