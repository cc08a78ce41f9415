import { md5 } from 'js-md5'
import type { SignInData } from '#common/ipc/sign-in'
import type { ApiEnvelope } from '#common/webapi/types'
import { notify } from '../components/ToastHost/notify'
import { getSetting } from '../services/settings'
import { thisShowing } from '../subwindow/showing'
import { http } from '../webapi/http'
import { patience } from '../webapi/patience'
import type { CaptchaParameters, CaptchaResult } from './captcha/captcha-result'
import { solveCaptcha } from './captcha/solve-captcha'
import { encryptNicknameOrPhone } from './encrypt-nickname'
import { toNicknameOrPhone } from './nickname-or-phone'
import { checkSignInReply } from './sign-in-reply'

interface PhoneNumber {
  /** Digits only. */
  phoneNum?: string
  /** Without "+". */
  areaCode?: string
}

/** What the sign-in forms collect: a name or a phone number, with a password or an SMS code. */
export interface AccountForm extends PhoneNumber, Partial<CaptchaResult> {
  nicknameOrPhone?: string
  password?: string
  phoneCaptcha?: string
  biz_type?: string
}

export type SignInResult =
  | (ApiEnvelope<SignInData> & { isSuccess: true; data: SignInData })
  | (Partial<ApiEnvelope> & { isSuccess: false; error: number })

interface CodeForm extends PhoneNumber, Partial<CaptchaResult> {
  biz_type?: string
  code_token?: string
  code_type?: string
}

interface CodeCaptcha {
  code_token?: string
  code_type?: string
  code_data?: object
}

interface CodeResult {
  isSuccess: boolean
  /** On failure the platform's reason, if it gave one, and an empty text where the user knows. */
  data: unknown
}

const CAPTCHA_NEEDED = 81
const NO_NETWORK = 84
const CODE_CAPTCHA = { op_type: 23, gt_version: 'v3_bk' }

const TOASTS: Record<number, string> = {
  82: '验证码错误',
  83: '账户异常',
  84: '网络异常',
  130014: '异常登录',
  130029: '异常登录',
}

const ofPassport = () => ({ baseURL: getSetting('PASSPORT_HOST'), options: patience })

const bizTypeOf = (form: { biz_type?: string }) =>
  form.biz_type || hostChannel.environment.config.LOGIN_BIZ_TYPE

/** Signs in, with a captcha where the platform asks for one. */
export async function loginCheckV3(form: AccountForm): Promise<SignInResult> {
  const showing = thisShowing()
  let reply: ApiEnvelope
  try {
    const config = { ...ofPassport(), injectAuthToQuery: true }
    const fields = await toAccountFields(form)
    reply = checkSignInReply(await http.post('/app/loginCheck3', fields, config))
  } catch (error) {
    console.warn('The sign-in request', error)
    return { isSuccess: false, error: NO_NETWORK }
  }
  if (reply.error === CAPTCHA_NEEDED) {
    const solved = await askForCaptcha(reply.data, showing)
    if (solved) return loginCheckV3({ ...form, ...solved })
  }
  if (!showing.aborted) loginErrorExecute(reply.error)
  return { ...reply, isSuccess: reply.error === 0 } as SignInResult
}

async function toAccountFields({ nicknameOrPhone = '', password, ...form }: AccountForm) {
  const [nicknameOrPhoneEncrypt, { osName, deviceName }] = await Promise.all([
    encryptNicknameOrPhone(toNicknameOrPhone(nicknameOrPhone)),
    api.getOsInfo(),
  ])
  return {
    ...form,
    nicknameOrPhoneEncrypt,
    device_model: osName,
    device_name: deviceName,
    ...(password && { password: md5(password) }),
    biz_type: bizTypeOf(form),
  }
}

/** Has an SMS code sent for a sign-in by phone. */
export async function loginCaptcha2(form: CodeForm): Promise<CodeResult> {
  const showing = thisShowing()
  try {
    const fields = { ...form, biz_type: bizTypeOf(form) }
    const reply = await http.post('/app/loginCaptcha2', fields, {
      ...ofPassport(),
      injectAuthToQuery: true,
    })
    if (reply.error === CAPTCHA_NEEDED) {
      const config = await http.post<CodeCaptcha>(
        '/iframe/checkGeeTest',
        CODE_CAPTCHA,
        ofPassport(),
      )
      if (config.error !== 0) return { isSuccess: false, data: '调用极验失败' }
      const { code_token, code_type, code_data = {} } = config.data ?? {}
      const solved = await askForCaptcha(code_data, showing)
      if (solved) return loginCaptcha2({ ...form, ...solved, code_token, code_type })
      return { isSuccess: false, data: '' }
    }
    const { error, data, msg } = reply
    const reason = typeof data === 'string' && data ? data : msg
    return { isSuccess: error === 0, data: reason || undefined }
  } catch (error) {
    console.warn('The request for an SMS code', error)
    return { isSuccess: false, data: {} }
  }
}

export function loginErrorExecute(error: number): void {
  const text = TOASTS[error]
  if (text) notify('info', text)
}

async function askForCaptcha(
  data: unknown,
  showing: AbortSignal,
): Promise<CaptchaResult | undefined> {
  const { gt = '', challenge = '', success } = (data ?? {}) as Partial<CaptchaParameters>
  const outcome = await solveCaptcha({ gt, challenge, offline: success !== 1 }, showing)
  if (typeof outcome === 'object') return outcome
  if (!showing.aborted) notify('info', outcome === 'closed' ? '用户取消极验' : '验证失败')
  return undefined
}
