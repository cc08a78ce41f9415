import type { Page } from 'playwright-core'
import { expect, vi } from 'vitest'
import { UiohookKey } from '#common/engines/input'
import { lin } from '../local/platform/seeds/people'
import { pageStore } from '../scripts/page-store.mjs'
import { test as base } from './harness/test'

const test = base.extend('settings', async ({ app, signIn }) => {
  const page = await signIn(lin)
  const store = await pageStore(page)
  const dialog = page.getByRole('dialog')
  return {
    page,
    dialog,
    state: () => store.evaluate(({ getState }) => getState()),
    async open(title: string) {
      if (!(await dialog.isVisible())) {
        await page.getByRole('button', { name: '设置', exact: true }).click()
      }
      await dialog.getByRole('button', { name: title }).click()
    },
    async press(keycode: number, held = {}) {
      await app.feedInput('keydown', { keycode, ...held })
      await app.feedInput('keyup', { keycode, ...held })
    },
  }
})

/** Where the middle of the field lies on the screen. */
async function placeOf(page: Page, name: string) {
  const box = await page.getByRole('textbox', { name }).boundingBox()
  if (!box) throw new Error(`No field "${name}"`)
  return { x: box.x + box.width / 2, y: box.y + box.height / 2 }
}

test('a hotkey is recorded as the whole system hears it, and acts until its key comes up', async ({
  app,
  settings,
}) => {
  const { page, dialog, state, open, press } = settings
  await open('截图设置')
  await dialog.getByRole('button', { name: '设置', exact: true }).click()
  await press(UiohookKey.A)
  await page.getByText('需要组合键').waitFor()

  await open('语音设置')
  const name = '设置说话快捷键'
  const field = dialog.getByRole('textbox', { name })
  await field.click()
  await field.and(page.getByPlaceholder('按下您要设置的快捷键')).waitFor()
  const bounds = await app.host(({ electron }) =>
    electron.BrowserWindow.getAllWindows()
      .find((window) => window.webContents.getURL().includes('/index.html'))
      ?.getBounds(),
  )
  const { x, y } = await placeOf(page, name)
  const click = { button: 1, x: x + (bounds?.x ?? 0), y: y + (bounds?.y ?? 0) }
  await app.feedInput('mousedown', click)
  await app.feedInput('mouseup', click)
  await press(UiohookKey.CTRLRIGHT)
  await press(UiohookKey.A, { altKey: true })
  await page.getByText('快捷键与截图重复').waitFor()
  expect((await state()).common.sound.hotKeys[0]).toEqual(['F2'])
  const keycode = UiohookKey.K
  const combination = { keycode, ctrlKey: true }
  await app.feedInput('keydown', combination)
  await app.feedInput('keyup', { keycode: UiohookKey.CTRL })
  // Held, it repeats.
  await press(keycode)
  await expect.poll(() => field.inputValue()).toBe('Ctrl+K')

  const speaks = async () => (await state()).channel.voiceChannelControlPanel.canSpeakInPressSpeak
  await app.feedInput('keydown', { keycode })
  expect(await speaks()).toBe(false)
  await app.feedInput('keydown', combination)
  await vi.waitFor(async () => expect(await speaks()).toBe(true))
  await app.feedInput('keydown', { keycode: UiohookKey.SHIFT, shiftKey: true })
  await app.feedInput('keyup', { keycode, shiftKey: true })
  await vi.waitFor(async () => expect(await speaks()).toBe(false))
})

test('microphone and keyboard are let go with the window', async ({ settings }) => {
  const { page, dialog, state, open, press } = settings
  await open('语音设置')
  await dialog.getByRole('combobox', { name: '输入设备' }).getByText(/Fake/).waitFor()
  await dialog.getByRole('button', { name: '开始测试' }).click()
  const level = dialog.getByRole('progressbar', { name: '麦克风音量' })
  await vi.waitFor(async () =>
    expect(Number(await level.getAttribute('aria-valuenow'))).toBeGreaterThan(0),
  )
  const playback = page.locator('audio[id^=micVolumeTester_]')
  expect(await playback.count()).toBe(1)
  const before = (await state()).common.sound.hotKeys
  await dialog.getByRole('textbox', { name: '静音开启/关闭快捷键' }).click()
  await page.getByPlaceholder('按下您要设置的快捷键').waitFor()

  await page.evaluate(() => api.closeWindow())
  await vi.waitFor(async () => expect(await playback.count()).toBe(0))
  await press(UiohookKey.B, { ctrlKey: true })
  expect((await state()).common.sound.hotKeys).toEqual(before)
  await page.evaluate(() => api.showMainWindow())
})
