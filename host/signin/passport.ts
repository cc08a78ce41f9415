import type { LoginInfo } from '#common/ipc/sign-in'
import { env } from '../config/env'
import { logger } from '../logs/logger'
import { mainHttp } from '../webapi/main-http'
import { toLoginFields } from './sign-in-data'

const passport = { baseURL: env.PASSPORT_HOST, options: { timeout: 60_000 } }

const device = (long_token: string) => ({ long_token, biz_type: env.LOGIN_BIZ_TYPE })

/**
 * Asks for a new short token. "refused" is the passport's own word that the sign-in has ended;
 * without an answer, or with one that holds no sign-in, it says nothing about that.
 */
export async function renewSignIn(
  longToken: string,
): Promise<Partial<LoginInfo> | 'refused' | undefined> {
  try {
    const { error, data } = await mainHttp.post('/app/getShortToken', device(longToken), passport)
    return error === 0 ? toLoginFields(data) : 'refused'
  } catch (error) {
    logger.info('The sign-in could not be renewed', error)
    return undefined
  }
}

/**
 * Goes out with the tokens given here: those of the record may be gone when it leaves. Gives the texts
 * that end the passport's cookies.
 */
export async function endSignIn({ long_token, token, jwt_token }: LoginInfo): Promise<string[]> {
  const inlineToken = { token, jwtToken: jwt_token }
  const config = { ...passport, inlineToken }
  const { originResponse } = await mainHttp.post('/app/logout', device(long_token), config)
  return originResponse.cookies ?? []
}
