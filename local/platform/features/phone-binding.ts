import * as v from 'valibot'
import { signedInCaller } from '../callers'
import { Refusal, success } from '../envelope'
import { Switch } from '../field-types'
import { checkFields } from '../fields'
import type { Feature } from '../hosts'
import { takeCaptcha } from '../signin/captcha-checks'
import { bindPhone, findByPhone, toPhone } from '../signin/credentials'

const BIND = v.literal('3')
const Captcha = v.object({ op_type: v.literal('24') })
const Code = v.object({
  areacode: v.pipe(v.string(), v.digits(), v.length(4)),
  phone: v.pipe(v.string(), v.digits()),
  geetestChallenge: v.string(),
  geetestValidate: v.string(),
  geetestSeccode: v.string(),
  type: BIND,
  /** Whether the number may not be taken from another account. */
  confirm: Switch,
})
const Binding = v.object({ captcha: v.string(), type: BIND })

const CAPTCHA_NEEDED = 81
const WRONG_CODE = 82
const BOUND_ELSEWHERE = 130018

export const phoneBinding: Feature = {
  pc(host, { state, waiting }) {
    host.post('/Virovo/UserCaptcha/checkGeetestStatus', (request) => {
      signedInCaller(state, request)
      checkFields(Captcha, request.body)
      return success(waiting.addCaptcha())
    })

    host.post('/Virovo/Cpsecurity/sendNewPhoneCaptcha', (request) => {
      const uid = signedInCaller(state, request)
      const form = checkFields(Code, request.body)
      const { geetestChallenge: challenge, confirm: mustBeFree } = form
      const phone = toPhone(form.areacode, form.phone)
      const wish = `${uid} ${phone}`
      const isSolved = mustBeFree
        ? takeCaptcha(waiting, {
            geetest_challenge: challenge,
            geetest_validate: form.geetestValidate,
            geetest_seccode: form.geetestSeccode,
          })
        : waiting.takeovers.take(challenge) === wish
      if (!isSolved) throw new Refusal(CAPTCHA_NEEDED, '请先完成验证')

      const owner = findByPhone(state, phone) ?? uid
      if (mustBeFree && owner !== uid) {
        waiting.takeovers.set(challenge, wish)
        throw new Refusal(BOUND_ELSEWHERE, state.accounts[owner]?.nickname ?? '')
      }
      waiting.sendCode(String(uid), phone)
      return success()
    })

    host.post('/Virovo/Cpsecurity/confirmBindphone', (request) => {
      const uid = signedInCaller(state, request)
      const phone = waiting.takeCode(String(uid), checkFields(Binding, request.body).captcha)
      if (!phone) throw new Refusal(WRONG_CODE, '验证码错误')
      bindPhone(state, uid, phone)
      return success()
    })
  },
}
