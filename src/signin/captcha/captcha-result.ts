/** What a solved captcha gives; the platform takes it once. */
export interface CaptchaResult {
  geetest_challenge: string
  geetest_validate: string
  geetest_seccode: string
}

/** The captcha that the platform wants to see solved. */
export interface CaptchaParameters {
  gt: string
  challenge: string
  /** 1 while the captcha service can be reached. */
  success: number | string
}

/** These fields and no others: the result of the vendor's script goes into requests of the user's. */
export function toCaptchaResult(value: unknown): CaptchaResult {
  const result = (value ?? {}) as Partial<Record<keyof CaptchaResult, unknown>>
  return {
    geetest_challenge: String(result.geetest_challenge),
    geetest_validate: String(result.geetest_validate),
    geetest_seccode: String(result.geetest_seccode),
  }
}
