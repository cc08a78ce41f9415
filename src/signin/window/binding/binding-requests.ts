/*
 * Wraps the phone binding requests so that failures come back as a result with a message and not
 * as an exception. Sign-in data, if given, is turned into a token that goes with each request.
 */
import type { SignInData } from '#common/ipc/sign-in'
import {
  CaptchaFailure,
  checkGeetestStatus,
  confirmBindphone,
  sendNewPhoneCaptcha,
} from '../../bind-phone'
import { toInlineToken } from '../store/new-user'

const NETWORK_FAILURE = '网络异常, 请稍后再试'

/** Without sign-in data the user that the host knows gets the phone. */
export async function sendBindPhoneCaptcha(
  phone: string,
  areaCode: string,
  loginData?: SignInData,
): Promise<{ isOk: boolean; errorMsg: string }> {
  const inlineToken = loginData && toInlineToken(loginData)
  try {
    // The captcha check is awaited first, so if it throws, nothing is sent. The area code is
    // filled up to four digits: "86" becomes "0086", while "1264" stays.
    const [isOk, errorMsg] = await sendNewPhoneCaptcha({
      phoneNumber: phone,
      areacode: areaCode.padStart(4, '0'),
      geeTestResult: await checkGeetestStatus(inlineToken),
      inlineToken,
    })
    return { isOk, errorMsg }
  } catch (error) {
    const reason = error instanceof CaptchaFailure && error.message
    // A captcha closed by the user gives an empty message, for which PhoneCodeForm shows no
    // notice. Errors other than a CaptchaFailure get the general text.
    return { isOk: false, errorMsg: reason === 'closed' ? '' : reason || '验证码发送失败' }
  }
}

export async function bindPhoneNumber(
  captcha: string,
  loginData?: SignInData,
): Promise<{ isOk: boolean; msg: string }> {
  try {
    const [isOk, msg] = await confirmBindphone(captcha, loginData && toInlineToken(loginData))
    return { isOk, msg }
  } catch (error) {
    console.warn('Binding a phone', error)
    return { isOk: false, msg: NETWORK_FAILURE }
  }
}
