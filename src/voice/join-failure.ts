import { ZV_RTC_SDK_ERROR_CODE } from '#common/voice/errors'
import { GSON } from '../text/json'
import type { JoinResult } from './zv-rtc'

type JoinError = Extract<JoinResult, { success: false }>['data']['error']

const REFUSED = ZV_RTC_SDK_ERROR_CODE.ERR_JOIN_CHANNLE_SERVER_FAILED.err_code
const KNOWN: unknown[] = Object.values(ZV_RTC_SDK_ERROR_CODE).map(({ err_code }) => err_code)

/** What the user is told where he could not join a voice room. */
export function explainJoinFailure(error: JoinError): string {
  const { err_code, err_msg } = 'err_code' in error ? error : {}
  // The voice service gives its reasons as JSON.
  if (err_code === REFUSED)
    return GSON.parse<{ msg?: string }>(err_msg).msg || '加入失败，请退出重试'
  return KNOWN.includes(err_code) ? '加入失败，请稍后重试' : '加入失败, 请稍后重试'
}
