import type { Page } from 'playwright-core'
import { expect, vi } from 'vitest'
import type { Application } from './harness/application'
import type { Platform } from './harness/platform'
import { test as base } from './harness/test'
import { whenVisible } from './harness/window-state'

/** Opens the sign-in window as a person does. */
async function openSignIn(app: Application) {
  const main = await app.window('mainWindow')
  const dialog = await app.window('loginBox')
  await vi.waitFor(async () => {
    // Opens nothing as long as the last showing is not quite over.
    await main.getByRole('button', { name: '登录', exact: true }).click()
    await dialog.getByRole('tab', { name: '密码登录' }).waitFor({ timeout: 5000 })
  })
  return { main, dialog }
}

const test = base.extend('openNew', async ({ app, signOut }) => {
  /** Opens the shared application's sign-in window as on its first showing. */
  return async () => {
    await signOut()
    await (await app.window('loginBox')).reload()
    return openSignIn(app)
  }
})

/** Who the main page says is signed in, once somebody is. */
async function signedInUser(main: Page) {
  await main.getByRole('button', { name: '我的账号' }).waitFor()
  return main.evaluate(async () => (await login.getLoginInfo()).uid)
}

async function signOut(main: Page) {
  const button = { name: '退出登录' }
  await main.getByRole('button', { name: '我的账号' }).click()
  await main.getByRole('region', { name: '我的账号' }).getByRole('button', button).click()
  await main.getByRole('dialog').getByRole('button', button).click()
}

/** By keyboard alone: the name has the focus as the window opens. */
async function typePassword(dialog: Page, nickname: string, password: string) {
  await dialog.getByPlaceholder('请输入手机号或昵称').fill(nickname)
  await dialog.keyboard.press('Tab')
  await dialog.keyboard.type(password)
  await dialog.keyboard.press('Enter')
}

const phoneField = (dialog: Page) =>
  dialog.getByRole('textbox', { name: '请输入手机号', exact: true })

const askForCode = (dialog: Page) => dialog.getByRole('button', { name: '获取验证码' }).click()

/** Waits until the platform was asked, which answers like this once the test says so. */
async function answerLate(
  platform: Platform,
  path: string,
  error: number,
  act: () => Promise<void>,
) {
  const release = await platform.control.hold(path)
  await platform.control.failWithError(path, error, '夏天的汽水')
  const answers = async () => (await platform.requests(path)).map(({ method }) => method)
  await act()
  await vi.waitFor(async () => expect(await answers()).toContain('OPTIONS'))
  return async () => {
    await release()
    await vi.waitFor(async () => expect(await answers()).toContain('POST'))
  }
}

/** The captcha has a frame of its own, and the focus. */
const captchaOpens = (dialog: Page) =>
  dialog.frameLocator('iframe').getByRole('dialog', { name: '安全验证' }).waitFor()

async function solveCaptcha(dialog: Page) {
  await captchaOpens(dialog)
  await dialog.keyboard.press('End')
}

test('a phone scans the code, refuses, then confirms; the user is still there after a restart', async ({
  app,
  openNew,
  platform,
}) => {
  const { main, dialog } = await openNew()
  const answer = async (code: string, choice: 'confirm' | 'cancel') => {
    const { origin, pathname, searchParams } = new URL(code)
    const scan_code = searchParams.get('scan_code') ?? ''
    const body = new URLSearchParams({ scan_code, answer: choice, uid: '30010002' })
    await fetch(origin + pathname, { method: 'POST', body })
  }
  const codeAfter = (used: string) =>
    vi.waitFor(async () => {
      const latest = await platform.scanAddress()
      expect(latest).not.toBe(used)
      return latest
    })
  const first = await platform.scanAddress()
  await fetch(first)
  await dialog.getByRole('button', { name: '返回扫描二维码' }).press('Enter')
  // Goes on from the code that took the button's place.
  await dialog.keyboard.press('Tab')
  expect(await dialog.evaluate(() => document.activeElement?.textContent)).toBe('ZervaAPP')

  const refused = await codeAfter(first)
  await fetch(refused)
  await dialog.getByText('请在手机上确认登录').waitFor()
  await answer(refused, 'cancel')
  const next = await codeAfter(refused)
  // Before the window could hear that it was scanned.
  await answer(next, 'cancel')
  await answer(await codeAfter(next), 'confirm')
  expect(await signedInUser(main)).toBe(30010002)
  await app.restart()
  expect(await signedInUser(await app.window('mainWindow'))).toBe(30010002)
})

test('wrong passwords lead to a captcha, and the right one in', async ({
  app,
  openNew,
  platform,
}) => {
  const { main, dialog } = await openNew()
  const { nickname, password } = platform.account
  for (const wrong of ['a', 'b', 'c']) {
    await typePassword(dialog, nickname, wrong)
    await dialog.getByText('账号或密码错误').waitFor()
  }
  await typePassword(dialog, nickname, password)
  const vendor = await (await dialog.waitForSelector('iframe')).contentFrame()
  // What a script of the vendor's finds if it looks for the user's tokens.
  const found = await vendor?.evaluate(() => {
    const lookFor = (read: () => unknown) => {
      try {
        return typeof read()
      } catch {
        return 'refused'
      }
    }
    return [
      typeof globalThis.hostChannel,
      lookFor(() => parent.document),
      lookFor(() => localStorage.a),
    ]
  })
  expect(found).toEqual(['undefined', 'refused', 'undefined'])
  await solveCaptcha(dialog)
  expect(await signedInUser(main)).toBe(30010001)
  await whenVisible(app, 'loginBox', false)

  const dots = (await platform.control.beacons()).map(({ m }) => m[0])
  expect(dots.map((dot) => dot?.ac)).toContain('200500J0101B')
  expect(JSON.stringify(dots)).not.toContain(password)
})

test('a new number signs in with a code, and an overseas number with its password', async ({
  app,
  openNew,
  platform,
}) => {
  const { main, dialog } = await openNew()
  const phone = phoneField(dialog)
  const chooseCode = () => dialog.getByRole('tab', { name: '验证码登录' }).click()
  const captchaNeeded = 81
  const answered = await answerLate(platform, '/app/loginCaptcha2', captchaNeeded, async () => {
    await chooseCode()
    await phone.fill('13800000001')
    await askForCode(dialog)
  })
  await dialog.keyboard.press('Escape')
  await whenVisible(app, 'loginBox', false)
  await openSignIn(app)
  // Its captcha has gone with the window that it was asked for in.
  await answered()

  await chooseCode()
  await askForCode(dialog)
  await dialog.getByRole('alert').filter({ hasText: '请输入手机号' }).waitFor()
  await phone.fill('+1 202 555 0103')
  await dialog.getByRole('combobox', { name: '国家或地区' }).filter({ hasText: '+1' }).waitFor()
  expect(await phone.inputValue()).toBe('2025550103')
  await phone.fill('+86 13912345678')
  await phone.press('Home')
  await phone.press('ArrowRight')
  // Too many, and then one in the place of another.
  await dialog.keyboard.type('77')
  await phone.press('Delete')
  await dialog.keyboard.type('3')
  expect(await phone.inputValue()).toBe('139 1234 5678')
  await askForCode(dialog)
  await dialog.getByRole('button', { name: /^\d+s后重新获取$/ }).waitFor()
  // The field for the code has the focus by now.
  await dialog.keyboard.type(await platform.smsCode('13912345678'))
  await dialog.keyboard.press('Enter')
  const uid = await signedInUser(main)
  expect(uid).toBeGreaterThan(30010013)
  await signOut(main)
  await vi.waitFor(async () => {
    const requests = await platform.requests('/app/logout')
    expect(requests.slice(-1)).toMatchObject([
      { headers: { auth: expect.any(String) }, status: 200 },
    ])
    const dots = (await platform.control.beacons()).flatMap(({ m }) => m)
    expect(dots.filter(({ ac }) => ac === '200500J0101D')).toMatchObject([
      { i: uid, ext: { _com_chan: '1' } },
      { i: uid, ext: { _com_chan: '1', _click_results: '2' } },
    ])
  })

  await openSignIn(app)
  await dialog.getByRole('button', { name: '海外手机号登录' }).click()
  await dialog.keyboard.press('Shift+Tab')
  await dialog.keyboard.press('Enter')
  await dialog.getByRole('option', { name: '中国大陆' }).waitFor()
  await dialog.keyboard.type('852')
  await dialog.keyboard.press('Enter')
  const areas = dialog.getByRole('combobox', { name: '国家或地区' })
  await areas.filter({ hasText: '+852' }).click()
  await dialog.getByRole('option', { name: '美国' }).click()
  await dialog.keyboard.type('202-555-0103')
  await dialog.keyboard.press('Tab')
  await dialog.keyboard.type(platform.account.password)
  await dialog.keyboard.press('Enter')
  expect(await signedInUser(main)).toBe(30010003)
})

test('whoever has no phone yet binds one or goes on without', async ({
  app,
  openNew,
  platform,
}) => {
  const { main, dialog } = await openNew()
  const signIn = () => typePassword(dialog, '还没绑手机', platform.account.password)
  await signIn()
  const boundElsewhere = 130018
  const codePath = '/Virovo/Cpsecurity/sendNewPhoneCaptcha'
  const answered = await answerLate(platform, codePath, boundElsewhere, async () => {
    // The form that follows has the focus.
    await phoneField(dialog).waitFor()
    await dialog.keyboard.type('13800000002')
    await askForCode(dialog)
    await solveCaptcha(dialog)
  })
  await dialog.getByRole('button', { name: '跳过，立即登录' }).click()
  expect(await signedInUser(main)).toBe(30010011)

  const errors: Error[] = []
  main.on('pageerror', (error) => errors.push(error))
  await platform.control.cutAnswer('/app/logout')
  await signOut(main)

  await openSignIn(app)
  // Nobody here was asking whether to take the number from its account.
  await answered()
  await signIn()
  await phoneField(dialog).fill('13987654321')
  await askForCode(dialog)
  await solveCaptcha(dialog)
  await dialog.getByRole('button', { name: /^\d+s后重新获取$/ }).waitFor()
  await dialog.keyboard.type(await platform.smsCode('13987654321'))
  await dialog.keyboard.press('Enter')
  expect(await signedInUser(main)).toBe(30010011)
  expect(errors).toEqual([])
})

test('a phone is bound or not, as the window answers', async ({ app, platform, signIn }) => {
  const main = await signIn(30010001)
  const isBound = main.evaluate(() => login.showBindPhone())
  const dialog = await app.window('loginBox')
  const sendCode = async (phone: string) => {
    await phoneField(dialog).fill(phone)
    await askForCode(dialog)
    await solveCaptcha(dialog)
    await dialog.getByRole('button', { name: /^\d+s后重新获取$/ }).waitFor()
  }
  await sendCode('13700000001')
  const codeOfFirst = await platform.smsCode('13700000001')
  await dialog.keyboard.type(codeOfFirst)
  await phoneField(dialog).fill('13987650000')
  const codeField = dialog.getByPlaceholder('请输入验证码')
  expect(await codeField.inputValue()).toBe('')
  // It would bind the first number.
  await codeField.fill(codeOfFirst)
  await dialog.keyboard.press('Enter')
  await dialog.getByText('请先获取验证码').waitFor()
  await codeField.fill('')
  await sendCode('13987650000')

  const help = dialog.getByText('3.检查是否有安全软件拦截了验证码')
  await dialog.getByRole('button', { name: '收不到验证码' }).hover()
  await help.waitFor()
  await dialog.keyboard.press('Escape')
  await help.waitFor({ state: 'hidden' })

  const code = await platform.smsCode('13987650000')
  await dialog.keyboard.type(code.slice(0, 4))
  await dialog.keyboard.press('Enter')
  await dialog.getByText('请输入6位验证码').waitFor()
  const answerBinding = await platform.control.hold('/Virovo/Cpsecurity/confirmBindphone')
  await dialog.keyboard.type(code.slice(4))
  await dialog.keyboard.press('Enter')
  await dialog.getByText('绑定中...').waitFor()
  await dialog.keyboard.press('Escape')
  await answerBinding()
  expect(await isBound).toBe(true)
})

test('whoever closes the captcha of an SMS code reads that and nothing else', async ({
  openNew,
  platform,
}) => {
  const { dialog } = await openNew()
  await dialog.getByRole('tab', { name: '验证码登录' }).click()
  await phoneField(dialog).fill('13800000003')
  await platform.control.failWithError('/app/loginCaptcha2', 81, '')
  await askForCode(dialog)
  await captchaOpens(dialog)
  await dialog.keyboard.press('Escape')
  await dialog.getByRole('alert').filter({ hasText: '用户取消极验' }).waitFor()
  await dialog.getByRole('button', { name: '获取验证码' }).waitFor()
  const alerts = await dialog.getByRole('alert').filter({ visible: true }).allInnerTexts()
  expect(alerts.filter(Boolean)).toEqual(['用户取消极验'])
})

test('the account of another client on this computer signs in with one click', async ({
  openNew,
  platform,
}) => {
  await platform.control.runClient('toolClient', 30010002)
  const before = await platform.requests('/app/loginCheck3')
  const { main, dialog } = await openNew()
  for (const [msg, shown] of [
    ['客户端正忙', '客户端正忙'],
    ['', '登录失败，请稍后再试'],
  ] as const) {
    await platform.control.failWithError('/auth/code', 5, msg)
    await dialog.getByRole('button', { name: 'Tessa客户端在线' }).click()
    await dialog.getByRole('alert').filter({ hasText: shown }).waitFor()
  }
  await dialog.getByPlaceholder('请输入手机号或昵称').fill(platform.account.nickname)
  await dialog.getByPlaceholder('请输入密码').first().fill(platform.account.password)
  const answerClient = await platform.control.hold('/auth/code')
  await dialog.getByRole('button', { name: 'Tessa客户端在线' }).click()
  // Meanwhile the form below can't sign in as somebody else.
  await dialog.getByPlaceholder('请输入密码').first().focus()
  await dialog.keyboard.press('Enter')
  await answerClient()
  expect(await signedInUser(main)).toBe(30010002)
  expect(await platform.requests('/app/loginCheck3')).toEqual(before)
  await platform.control.runClient('toolClient')
})

test('a passport in trouble leaves a window that can be used and closed', async ({
  start,
  platform,
}) => {
  await platform.control.failWithStatus('/japi/app/scan/code', 500)
  const app = await start()
  const { main, dialog } = await openSignIn(app)
  await dialog.getByRole('button', { name: '点击刷新' }).click()
  await dialog.getByText('二维码已失效').waitFor({ state: 'detached' })

  const { nickname, password } = platform.account
  const failure = dialog.getByText('登录失败，请稍后再试')
  await platform.control.failWithError('/app/loginCheck3', 0, '')
  await typePassword(dialog, nickname, password)
  await failure.waitFor()

  await dialog.clock.install()
  const answer = await platform.control.hold('/app/loginCheck3')
  await typePassword(dialog, nickname, password)
  await dialog.getByRole('status').filter({ hasText: '登录中...' }).waitFor()
  await dialog.keyboard.type('typed into nothing')
  await dialog.keyboard.press('Escape')
  await vi.waitFor(async () => {
    // Once more where the request had not left yet.
    await dialog.clock.fastForward(15_000)
    expect(await failure.isVisible()).toBe(true)
  })
  await dialog.keyboard.press('Escape')
  await whenVisible(app, 'loginBox', false)
  await main.getByRole('button', { name: '登录', exact: true }).waitFor()
  await answer()
})
