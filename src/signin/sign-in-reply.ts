import { isPlainObject } from 'es-toolkit'
import type { SignInData } from '#common/ipc/sign-in'
import type { ApiEnvelope } from '#common/webapi/types'

/** What the user reads where nobody says why. */
export const FAILED = '登录失败，请稍后再试'

/** Fails on a success that doesn't say who is signed in: nobody is. */
export function checkSignInReply(reply: ApiEnvelope<SignInData>): ApiEnvelope<SignInData> {
  if (reply.error === 0 && !isPlainObject(reply.data?.short_token)) {
    throw new Error('The passport signed in nobody')
  }
  return reply
}
