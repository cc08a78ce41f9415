import { isPlainObject } from 'es-toolkit'
import { forgetNulls } from '../forget-nulls'
import type { ApiEnvelope, HttpClientContext, RequestOptions, TransportResponse } from './types'

const SIGN_IN_NEEDED = 902
const WITHOUT_DATA = new Set([-1, SIGN_IN_NEEDED, 1001])

export function toEnvelope(response: TransportResponse): ApiEnvelope {
  const body = isPlainObject(response.data) ? (response.data as Partial<ApiEnvelope>) : {}
  forgetNulls(body)
  const { error: replyError, message: replyMessage, msg, data, ...others } = body
  const error = Number(replyError ?? 0)
  const message = replyMessage || msg || ''
  return {
    error,
    message,
    msg: message,
    originResponse: response,
    ...others,
    data: WITHOUT_DATA.has(error) ? null : (data ?? null),
  }
}

/** What a reply sets off beside its result. */
export function reactToReply(
  { error, originResponse }: ApiEnvelope,
  token: string,
  options: RequestOptions,
  { onNeedLogin, showToast }: HttpClientContext,
): void {
  if (error === SIGN_IN_NEEDED) onNeedLogin?.(token)
  const { showToast: showBoth, showErrorToastOnly, showSuccessToastOnly } = options
  if (error !== 0 && (showBoth || showErrorToastOnly)) {
    const { msg } = originResponse.data as { msg?: string }
    showToast?.('error', msg || options.errorToast || '请求失败')
  }
  if (error === 0 && (showBoth || showSuccessToastOnly)) {
    showToast?.('success', options.successToast || '操作成功')
  }
}
