import { expect, vi } from 'vitest'
import { loadModule } from '../scripts/page-module.mjs'
import type * as Confirms from '../src/components/ConfirmDialog/modal-confirm'
import { test as base } from './harness/test'

declare const confirms: typeof Confirms
declare const calls: string[]
declare let finish: (answer: Promise<boolean>) => void

const test = base
  .extend('loaded', { scope: 'file' }, async ({ app }) => {
    const page = await app.window('mainWindow')
    await loadModule(page, 'src/components/ConfirmDialog/modal-confirm.tsx', 'confirms')
    return page
  })
  .extend('page', async ({ loaded }) => {
    await loaded.evaluate(() => Object.assign(window, { calls: [] }))
    return loaded
  })

test('an answer that takes its time closes the dialog only if it is yes', async ({ page }) => {
  await page.evaluate(() => {
    confirms.modalConfirm({
      title: '解散频道',
      content: '确定解散吗？',
      okIsAsync: true,
      onOk: () =>
        new Promise((resolve) => {
          calls.push('ok')
          finish = resolve
        }),
      onClose: () => calls.push('close'),
    })
  })
  const dialog = page.getByRole('dialog', { name: '解散频道' })
  const ok = dialog.getByRole('button', { name: '确认' })
  const isBusy = () => ok.getAttribute('aria-busy')
  await ok.and(page.locator(':focus')).waitFor()

  for (const answer of ['no', 'failure']) {
    await page.keyboard.press('Enter')
    await vi.waitFor(async () => expect(await isBusy()).toBe('true'))
    expect(await dialog.getByRole('status').count()).toBe(1)
    await page.keyboard.press('Enter')
    await page.evaluate((kind) => {
      finish(kind === 'no' ? Promise.resolve(false) : Promise.reject(new Error('offline')))
    }, answer)
    await vi.waitFor(async () => expect(await isBusy()).toBe('false'))
  }
  await page.mouse.click(5, 300)
  expect(await page.evaluate(() => calls)).toEqual(['ok', 'ok'])

  await ok.click()
  await page.evaluate(() => finish(Promise.resolve(true)))
  await dialog.waitFor({ state: 'detached' })
  expect(await page.evaluate(() => calls)).toEqual(['ok', 'ok', 'ok', 'close'])
})

test('confirmations close together, but for those that insist, and with the page they belong to', async ({
  page,
}) => {
  await page.evaluate(() => {
    history.pushState({}, '')
    const onClose = () => calls.push('close')
    confirms.modalConfirm({ content: 'first', onClose })
    confirms.inputModalConfirm({ title: 'second', onClose })
    confirms.modalConfirm({ content: 'third', forceShow: true, noCancel: true, onClose })
  })
  const dialogs = page.locator('[role=dialog]')
  await vi.waitFor(async () => expect(await dialogs.count()).toBe(3))
  await page.evaluate(() => confirms.closeAllModalConfirms())
  expect(await dialogs.innerText()).toContain('third')
  expect(await dialogs.getByRole('button').allInnerTexts()).toEqual(['', '我知道了'])
  expect(await page.evaluate(() => calls)).toEqual([])

  await page.evaluate(() => history.back())
  await dialogs.waitFor({ state: 'detached' })
  expect(await page.evaluate(() => calls)).toEqual(['close'])
})

test('a password has six characters, and an input method may take more to write them', async ({
  page,
}) => {
  await page.evaluate(() => {
    confirms.inputModalConfirm({ title: '子频道密码', onOk: (text) => calls.push(text) })
  })
  const field = page.getByPlaceholder('请输入6位以内的数字')
  await field.and(page.locator(':focus')).waitFor()
  const keyboard = await page.context().newCDPSession(page)
  const compose = (text: string) =>
    keyboard.send('Input.imeSetComposition', { text, selectionStart: 0, selectionEnd: 0 })
  await page.keyboard.type('12')
  await compose('zhongguo')
  expect(await field.inputValue()).toBe('12zhongguo')
  await keyboard.send('Input.insertText', { text: '中国' })
  await page.keyboard.type('34567')
  expect(await field.inputValue()).toBe('12中国34')
  await page.keyboard.press('Enter')
  expect(await page.evaluate(() => calls)).toEqual(['12中国34'])
})

test('Escape closes the topmost dialog wherever the focus has gone', async ({ page }) => {
  await page.evaluate(() => {
    for (const title of ['below', 'above']) {
      confirms.modalConfirm({ title, onClose: () => calls.push(title) })
    }
  })
  const dialogs = page.locator('[role=dialog]')
  for (const count of [2, 1]) {
    await vi.waitFor(async () => expect(await dialogs.count()).toBe(count))
    const ok = dialogs.last().getByRole('button', { name: '确认' })
    await ok.and(page.locator(':focus')).waitFor()
    await ok.evaluate((button: HTMLButtonElement) => {
      button.disabled = true
    })
    await page.locator('[role=dialog]:focus').waitFor()
    await page.keyboard.press('Escape')
  }
  await vi.waitFor(async () => expect(await page.evaluate(() => calls)).toEqual(['above', 'below']))
})

test('a button that is pressed twice at once asks once', async ({ page }) => {
  await page.evaluate(() => {
    const press = () => {
      const button = document.elementFromPoint(innerWidth / 2, innerHeight / 2)
      button?.dispatchEvent(new MouseEvent('click', { bubbles: true }))
    }
    const ask = () => confirms.modalConfirm({ content: 'sure?' })
    document.querySelector('main')?.addEventListener('click', ask)
    press()
    press()
    document.querySelector('main')?.removeEventListener('click', ask)
  })
  const dialogs = page.locator('[role=dialog]')
  await dialogs.getByRole('button', { name: '确认' }).and(page.locator(':focus')).waitFor()
  expect(await dialogs.count()).toBe(1)
  await page.evaluate(() => confirms.closeAllModalConfirms())
})

test('a dialog that cannot be drawn leaves the page free', async ({ page }) => {
  await page.evaluate(() => {
    confirms.modalConfirm({ width: Symbol('none') as never })
  })
  const isCovered = () =>
    page.evaluate(() => document.elementFromPoint(9, 99)?.parentElement === document.body)
  await vi.waitFor(async () => expect(await isCovered()).toBe(false))
  await page.evaluate(() => confirms.closeAllModalConfirms())
})
