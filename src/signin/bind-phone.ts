import type { ApiEnvelope, HttpRequestConfig } from '#common/webapi/types'
import { modalConfirm } from '../components/ConfirmDialog/modal-confirm'
import { defaultLogger } from '../log/page-log'
import { thisShowing } from '../subwindow/showing'
import { http } from '../webapi/http'
import { patience } from '../webapi/patience'
import type { CaptchaParameters, CaptchaResult } from './captcha/captcha-result'
import { solveCaptcha } from './captcha/solve-captcha'

/** Tokens of a sign-in that the host doesn't have yet. */
export type InlineToken = NonNullable<HttpRequestConfig['inlineToken']>

/** The message is the text to show on failure, if any. */
type ResultPair = readonly [isOk: boolean, message: string]

interface NewPhone {
  phoneNumber: string
  /** Four characters: "0086". */
  areacode?: string
  geeTestResult: CaptchaResult
  inlineToken?: InlineToken
}

/** No code can be sent. The message tells the user why, unless they know: "closed". */
export class CaptchaFailure extends Error {}

const OWN_PHONE = 3
const BIND_CAPTCHA = 24
const BOUND_ELSEWHERE = 130018

const asUser = (inlineToken?: InlineToken): HttpRequestConfig => ({
  inlineToken,
  tokenInBody: true,
  options: patience,
})

/** Lets the user solve the captcha that stands before every code for a new phone number. */
export async function checkGeetestStatus(inlineToken?: InlineToken): Promise<CaptchaResult> {
  const showing = thisShowing()
  const { error, msg, data } = await http.post<CaptchaParameters>(
    '/Virovo/UserCaptcha/checkGeetestStatus',
    { op_type: BIND_CAPTCHA },
    asUser(inlineToken),
  )
  if (error !== 0) throw new CaptchaFailure(msg)
  const { gt = '', challenge = '', success } = data ?? {}
  const outcome = await solveCaptcha({ gt, challenge, offline: Number(success) !== 1 }, showing)
  if (typeof outcome === 'object') return outcome
  throw new CaptchaFailure(outcome === 'closed' ? 'closed' : '验证失败')
}

/** Has an SMS code sent to the number. Asks first whether another account may lose it. */
export async function sendNewPhoneCaptcha(phone: NewPhone): Promise<ResultPair> {
  const showing = thisShowing()
  defaultLogger.info('发送手机验证码')
  let reply = await requestCode(phone, 1)
  if (reply.error === BOUND_ELSEWHERE) {
    if (!(await mayTakeFrom(reply.msg || '用户名', showing))) return [false, '']
    reply = await requestCode(phone, 0)
  }
  return toPair(reply, '发送失败')
}

const requestCode = (
  { phoneNumber, areacode = '0086', geeTestResult, inlineToken }: NewPhone,
  confirm: 0 | 1,
) =>
  http.post(
    '/Virovo/Cpsecurity/sendNewPhoneCaptcha',
    {
      areacode,
      geetestChallenge: geeTestResult.geetest_challenge,
      geetestSeccode: geeTestResult.geetest_seccode,
      geetestValidate: geeTestResult.geetest_validate,
      phone: phoneNumber,
      type: OWN_PHONE,
      confirm,
    },
    asUser(inlineToken),
  )

const mayTakeFrom = (accountName: string, showing: AbortSignal) =>
  new Promise<boolean>((resolve) => {
    if (showing.aborted) return resolve(false)
    const close = modalConfirm({
      title: '提示',
      width: 400,
      content: `该手机号码已绑定Zerva账号${accountName}, 若继续操作, 将解除与原账号的绑定`,
      okText: '继续绑定',
      cancelText: '取消',
      reverseFooterButton: true,
      onOk: () => resolve(true),
      onClose: () => resolve(false),
    })
    showing.addEventListener('abort', () => {
      close()
      resolve(false)
    })
  })

/** Binds the number to which the code was sent. */
export async function confirmBindphone(
  captcha: string,
  inlineToken?: InlineToken,
): Promise<ResultPair> {
  const fields = { captcha, type: OWN_PHONE }
  const path = '/Virovo/Cpsecurity/confirmBindphone'
  return toPair(await http.post(path, fields, asUser(inlineToken)), '绑定失败')
}

/** Looks for words that a text may not hold. `source` says what the text is for. */
export async function checkStringSync(
  source: string,
  text: string,
  messageForHit = '频道名称包含敏感词',
): Promise<ResultPair> {
  const reply = await http.get<{ hitSensitive?: boolean }>(
    '/japi/channel/pc/common/tool/checkStringSync',
    {
      params: { source, text },
      headers: { 'Content-Type': 'application/x-www-form-urlencoded' },
      options: patience,
    },
  )
  if (reply.error !== 0) return [false, reply.msg || '网络异常, 请稍候再试']
  return reply.data && !reply.data.hitSensitive ? [true, ''] : [false, messageForHit]
}

const toPair = ({ error, msg }: ApiEnvelope, failure: string): ResultPair =>
  error === 0 ? [true, ''] : [false, msg || failure]
