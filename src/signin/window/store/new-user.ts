import type { SignInData } from '#common/ipc/sign-in'
import { genToken } from '#common/signin/gen-token'
import { http } from '../../../webapi/http'
import { patience } from '../../../webapi/patience'
import type { InlineToken } from '../../bind-phone'

const BOUND = 1

/** Lets requests run as a user whose sign-in the host doesn't have yet. */
export const toInlineToken = ({ short_token, jwt_token }: SignInData): InlineToken => ({
  token: genToken(short_token),
  jwtToken: jwt_token || '',
})

/** An account whose phone can't be asked for counts as bound: nobody is kept from signing in. */
export async function checkPhoneIsBinded(inlineToken: InlineToken): Promise<boolean> {
  try {
    const { error, phone_status, data } = await http.get<{ phone_status?: unknown }>(
      '/Virovo/member/myinfo',
      { inlineToken, tokenInBody: true, options: patience },
    )
    return error !== 0 || Number(phone_status ?? data?.phone_status) === BOUND
  } catch (error) {
    console.warn('Whether a phone is bound', error)
    return true
  }
}
