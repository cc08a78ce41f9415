/*
 * Exchanges a device's long token for a new short one, and ends the session when the device signs
 * out. Both handlers also see to the cookie with the long token, setting it again on renewal and
 * deleting it on sign-out.
 */
import * as v from 'valibot'
import { deletePassportCookie, setPassportCookie } from '../cookies'
import { Refusal, SIGN_IN_NEEDED, success } from '../envelope'
import { checkFields } from '../fields'
import type { Feature } from '../hosts'
import { closeSession, renewSession } from '../sessions'

const BizType = v.pipe(v.string(), v.transform(Number))
const Device = v.object({ long_token: v.string(), biz_type: BizType })

const LONG_TOKEN_COOKIE = 'vrx_ltoken'

/** Signed-in devices renew their short token, and sign out. */
export const sessions: Feature = {
  passport(host, { addresses, state }) {
    host.post('/app/getShortToken', ({ body }, reply) => {
      const { long_token, biz_type } = checkFields(Device, body)
      const renewed = renewSession(state, long_token, biz_type)
      if (!renewed) throw new Refusal(SIGN_IN_NEEDED, '登录已过期，请重新登录')
      // Set anew on each renewal, so the 30 days, 2592000 seconds, count from the latest one. A
      // refused renewal throws above and leaves the cookie as it was.
      setPassportCookie(reply, addresses, {
        name: LONG_TOKEN_COOKIE,
        value: long_token,
        seconds: 30 * 24 * 60 * 60,
      })
      return success(renewed)
    })
    host.post('/app/logout', ({ body }, reply) => {
      closeSession(state, checkFields(Device, body).long_token)
      deletePassportCookie(reply, addresses, LONG_TOKEN_COOKIE)
      return success()
    })
  },
}
