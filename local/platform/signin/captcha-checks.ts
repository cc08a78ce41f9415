import * as v from 'valibot'
import { Refusal } from '../envelope'
import type { WaitingSignIns } from './waiting-sign-ins'

/** What a client adds to its form once the captcha is solved. */
export const solvedCaptcha = {
  geetest_challenge: v.optional(v.string(), ''),
  geetest_validate: v.optional(v.string(), ''),
  geetest_seccode: v.optional(v.string(), ''),
  code_token: v.optional(v.string()),
}

type SolvedCaptcha = v.InferOutput<v.ObjectSchema<typeof solvedCaptcha, undefined>>

const CAPTCHA_NEEDED = 81
const FREE_TRIES = 3

/** A solved captcha counts once. */
export function takeCaptcha(waiting: WaitingSignIns, solved: SolvedCaptcha): boolean {
  const captcha = waiting.captchas.take(solved.geetest_challenge)
  return (
    captcha?.proof !== undefined &&
    captcha.proof.validate === solved.geetest_validate &&
    captcha.proof.seccode === solved.geetest_seccode &&
    captcha.codeToken === solved.code_token
  )
}

/** Every try beyond the first few needs a captcha. */
export function countTry(waiting: WaitingSignIns, name: string, solved: SolvedCaptcha): void {
  const tries = waiting.tries.get(name) ?? 0
  if (tries >= FREE_TRIES && !takeCaptcha(waiting, solved)) {
    throw new Refusal(CAPTCHA_NEEDED, '请完成验证', waiting.addCaptcha())
  }
  waiting.tries.set(name, tries + 1)
}
