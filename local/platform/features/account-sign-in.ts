/*
 * Serves the passport host's sign-in: one route checks a password or an SMS code and opens a
 * session, one sends the code, and one hands out a captcha. The first two count a try under the
 * name or phone before they do anything else with it. The code route and the sign-in route both
 * build the phone with `toPhone`, so that a code is found under the key it was sent for.
 */
import { randomUUID } from 'node:crypto'
import * as v from 'valibot'
import { Refusal, success } from '../envelope'
import { Id } from '../field-types'
import { checkFields } from '../fields'
import type { Feature, Platform } from '../hosts'
import { decrypt } from '../secrets'
import { openSession } from '../sessions'
import { countTry, solvedCaptcha } from '../signin/captcha-checks'
import { findByName, findByPhone, registerPhone, toPhone } from '../signin/credentials'
import { isPassword } from '../signin/passwords'

const common = { ...solvedCaptcha, biz_type: Id }
const Phone = v.object({
  ...common,
  areaCode: v.pipe(v.string(), v.digits()),
  phoneNum: v.pipe(v.string(), v.digits()),
})
/**
 * The first form that fits wins: with both `phoneCaptcha` and `password`, the code counts and the
 * password is ignored.
 */
const SignIn = v.union([
  v.object({ ...Phone.entries, phoneCaptcha: v.string() }),
  v.object({ ...Phone.entries, password: v.string() }),
  v.object({ ...common, nicknameOrPhoneEncrypt: v.string(), password: v.string() }),
])
const CodeCaptcha = v.object({ op_type: v.literal('23'), gt_version: v.string() })

const BANNED = 31
const WRONG_CODE = 82
const WRONG_PASSWORD = 110018
const AT_RISK = 130029

/** Clients show the text that they find in the data. */
const refusal = (error: number, text: string) => new Refusal(error, text, text)

/** Signs in by password or by SMS code. */
export const accountSignIn: Feature = {
  passport(host, platform) {
    const { secrets, state, waiting } = platform

    host.post('/app/loginCheck3', ({ body }) => {
      const form = checkFields(SignIn, body)
      const name =
        'phoneNum' in form
          ? toPhone(form.areaCode, form.phoneNum)
          : decrypt(secrets, form.nicknameOrPhoneEncrypt)
      // Before the check of the code or password, so that failed attempts count as well.
      countTry(waiting, name, form)
      const uid =
        'phoneCaptcha' in form
          ? userOfCode(platform, name, form.phoneCaptcha)
          : userOfPassword(platform, name, form.password)
      // Reached only with a right code or password, as both helpers throw otherwise. A barred
      // account gets this far too.
      waiting.tries.take(name)
      // After the credentials, so a wrong password never reveals a ban, and before `openSession`,
      // so a barred account gets no session.
      refuseBarred(platform, uid)
      return success(openSession(state, uid, form.biz_type))
    })

    host.post('/app/loginCaptcha2', ({ body }) => {
      const form = checkFields(Phone, body)
      const phone = toPhone(form.areaCode, form.phoneNum)
      countTry(waiting, phone, form)
      waiting.sendCode(phone, phone)
      return success()
    })

    host.post('/iframe/checkGeeTest', ({ body }) => {
      checkFields(CodeCaptcha, body)
      const code_token = randomUUID()
      return success({
        code_token,
        code_type: 'geetest',
        code_data: waiting.addCaptcha(code_token),
      })
    })
  },
}

function userOfCode({ state, waiting }: Platform, phone: string, code: string): number {
  // The code comes first: a wrong one must not register an account for an unknown phone.
  if (!waiting.takeCode(phone, code)) throw refusal(WRONG_CODE, '验证码错误')
  return findByPhone(state, phone) ?? registerPhone(state, phone)
}

function userOfPassword({ state }: Platform, name: string, password: string): number {
  // An unknown name becomes 0, to end in the same refusal as a wrong password or an account that
  // has none.
  const uid = findByName(state, name) ?? 0
  const stored = state.credentials[uid]?.password
  if (stored && isPassword(password, stored)) return uid
  throw refusal(WRONG_PASSWORD, '账号或密码错误')
}

function refuseBarred({ addresses, state }: Platform, uid: number): void {
  const { ban, isAtRisk } = state.credentials[uid] ?? {}
  if (ban) {
    const feedback_url = `${addresses.main}/member/feedback`
    // Here the data is an object with the ban's details, unlike the plain text of `refusal`. With
    // both marks set, the ban is the one reported.
    throw new Refusal(BANNED, '账号已被封禁', { ...ban, feedback_url })
  }
  if (isAtRisk) throw refusal(AT_RISK, '账号存在盗号风险')
}
