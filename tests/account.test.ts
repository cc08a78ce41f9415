import type { Page } from 'playwright-core'
import { expect } from 'vitest'
import { loadModule } from '../scripts/page-module.mjs'
import type * as AccountRequests from '../src/signin/account-requests'
import type * as BindPhone from '../src/signin/bind-phone'
import type * as QuickLogin from '../src/signin/quick-login'
import type { Application } from './harness/application'
import { test } from './harness/test'

declare const account: typeof AccountRequests
declare const binding: typeof BindPhone
declare const quick: typeof QuickLogin

const LIN = 30010001

/** The sign-in window's page with what its forms use. */
async function signInPage(app: Application): Promise<Page> {
  const page = await app.window('loginBox')
  if (await page.evaluate(() => 'account' in window)) return page
  await loadModule(page, 'src/signin/account-requests.ts', 'account')
  await loadModule(page, 'src/signin/bind-phone.ts', 'binding')
  await loadModule(page, 'src/signin/quick-login.ts', 'quick')
  return page
}

const signIn = (page: Page, form: AccountRequests.AccountForm) =>
  page.evaluate(async (form) => {
    const { isSuccess, error, data } = await account.loginCheckV3(form)
    return { isSuccess, error, data }
  }, form)

/** By keyboard, as some people have to. */
async function solveCaptcha(page: Page) {
  await page.frameLocator('iframe').getByRole('dialog', { name: '安全验证' }).waitFor()
  await page.keyboard.press('End')
}

test.for([
  ['被封的号', { error: 31, data: { reason: '多次发布广告' } }],
  ['不太安全的号', { error: 130029 }],
] as const)(
  '%s is refused with its reason',
  async ([nicknameOrPhone, refusal], { app, platform }) => {
    const { password } = platform.account
    expect(await signIn(await signInPage(app), { nicknameOrPhone, password })).toMatchObject(
      refusal,
    )
  },
)

test('a new phone number gets an account with the code sent to it', async ({ app, platform }) => {
  const page = await signInPage(app)
  const phone = { areaCode: '86', phoneNum: '13912345678' }
  const requestCode = () => page.evaluate((phone) => account.loginCaptcha2(phone), phone)
  for (let request = 0; request < 3; request++) await requestCode()
  const requested = requestCode()
  await solveCaptcha(page)
  expect(await requested).toMatchObject({ isSuccess: true })

  const phoneCaptcha = await platform.smsCode(phone.phoneNum)
  const signedIn = signIn(page, { ...phone, phoneCaptcha })
  await solveCaptcha(page)
  expect(await signedIn).toMatchObject({ isSuccess: true })
  expect(await signIn(page, { ...phone, phoneCaptcha })).toMatchObject({ error: 82 })
})

test('a number moves to another account once its new owner confirms, with one captcha', async ({
  app,
  platform,
}) => {
  const page = await signInPage(app)
  const { data } = await signIn(page, {
    nicknameOrPhone: '还没绑手机',
    password: platform.account.password,
  })
  const { short_token, jwt_token } = data as { short_token: object; jwt_token: string }
  const inlineToken = { token: Object.values(short_token).join('_'), jwtToken: jwt_token }

  const sent = page.evaluate(async (inlineToken) => {
    const geeTestResult = await binding.checkGeetestStatus(inlineToken)
    const phoneNumber = '13800000001'
    return binding.sendNewPhoneCaptcha({ phoneNumber, geeTestResult, inlineToken })
  }, inlineToken)
  await solveCaptcha(page)
  await page.getByText(`该手机号码已绑定Zerva账号${platform.account.nickname}`).waitFor()
  await page.getByRole('button', { name: '继续绑定' }).press('Enter')
  expect(await sent).toEqual([true, ''])

  const confirm = (code: string) =>
    page.evaluate(({ code, token }) => binding.confirmBindphone(code, token), {
      code,
      token: inlineToken,
    })
  expect(await confirm('none')).toEqual([false, '验证码错误'])
  expect(await confirm(await platform.smsCode('13800000001'))).toEqual([true, ''])
  const form = { nicknameOrPhone: '13800000001', password: platform.account.password }
  expect(await signIn(page, form)).toMatchObject({ data: { short_token: { uid: 30010011 } } })
})

test('the account of a client that runs on this computer signs in at once', async ({
  app,
  platform,
}) => {
  const page = await signInPage(app)
  const findClients = () => page.evaluate(() => quick.getPCClientUserInfo())
  expect(await findClients()).toEqual({})

  await platform.control.runClient('toolClient', LIN)
  const { toolClient, pcClient } = await findClients()
  expect(pcClient).toBeUndefined()
  expect(toolClient).toMatchObject({ is_login: true, nickname: platform.account.nickname })
  const signInWithCode = () =>
    page.evaluate(async (port) => {
      const { data } = await quick.getCodeFromClient('toolClient', port)
      const code = data?.code ?? ''
      const [first, second] = [
        await quick.clientCodeToLogin(code),
        await quick.clientCodeToLogin(code),
      ]
      return { uid: first.data?.short_token.uid, again: second.error }
    }, toolClient?.port ?? 0)
  expect(await signInWithCode()).toEqual({ uid: LIN, again: 1002 })
})
