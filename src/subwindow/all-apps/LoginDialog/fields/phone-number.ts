export interface PhoneValue {
  /** Calling code without "+". */
  code: string
  /** As it is shown. */
  phoneNumber: string
}

const MAINLAND = '86'
const LONGEST = 11

export const NO_PHONE: PhoneValue = { code: MAINLAND, phoneNumber: '' }

export const digitsOnly = (text: string) => text.replace(/\D/g, '')

/** Mainland numbers are read in groups of 3, 4 and 4 digits. */
export function formatPhoneNumber(code: string, text: string): string {
  const digits = withoutCode(code, text).slice(0, LONGEST)
  if (code !== MAINLAND) return digits
  return [digits.slice(0, 3), digits.slice(3, 7), digits.slice(7)].filter(Boolean).join(' ')
}

/** The digits of a number that may have been copied with its calling code. */
function withoutCode(code: string, text: string): string {
  const digits = digitsOnly(text)
  // No mainland number begins like that, so there the code is known without a sign before it.
  if (code === MAINLAND) return digits.replace(/^(00)?86(?=1)/, '')
  const prefix = /^\W*\+/.test(text) ? code : `00${code}`
  return digits.startsWith(prefix) ? digits.slice(prefix.length) : digits
}

/** What is wrong with the number, if anything. */
export function checkPhone({ code, phoneNumber }: PhoneValue): string {
  const digits = digitsOnly(phoneNumber)
  if (!digits) return '请输入手机号'
  return code === MAINLAND && !/^1[3-9]/.test(digits) ? '请输入正确的手机号' : ''
}
