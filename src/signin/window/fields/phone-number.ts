import { maxBy } from 'es-toolkit'
import { AREA_CODE_LIST } from '../../area-codes'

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

/**
 * The number once a text was typed or pasted in its place. A calling code before it counts. A text
 * that holds no such number changes nothing: a part of it would be somebody else's number.
 */
export function readPhone(before: PhoneValue, text: string): PhoneValue {
  const { code, digits } = splitCode(before.code, text)
  if (!code || digits.length > LONGEST) return before
  return { code, phoneNumber: code === MAINLAND ? inGroups(digits) : digits }
}

/** Without a code where it is none that can be chosen. */
function splitCode(chosen: string, text: string): { code?: string; digits: string } {
  const digits = digitsOnly(text)
  const hasPlus = /^\W*\+/.test(text)
  if (hasPlus || digits.startsWith('00')) {
    const international = hasPlus ? digits : digits.slice(2)
    const code = findCode(international)
    if (code) return { code, digits: international.slice(code.length) }
    return { code: hasPlus ? undefined : chosen, digits }
  }
  // No mainland number begins like that, so there the code is known without a sign before it.
  return { code: chosen, digits: chosen === MAINLAND ? digits.replace(/^86(?=1)/, '') : digits }
}

/** The longest, as some codes begin with another one. */
function findCode(international: string): string | undefined {
  const codes = AREA_CODE_LIST.map(({ code }) => code)
  return maxBy(
    codes.filter((code) => international.startsWith(code)),
    (code) => code.length,
  )
}

/** Mainland numbers are read in groups of 3, 4 and 4 digits. */
const inGroups = (digits: string) =>
  [digits.slice(0, 3), digits.slice(3, 7), digits.slice(7)].filter(Boolean).join(' ')

/** What is wrong with the number, if anything. */
export function checkPhone({ code, phoneNumber }: PhoneValue): string {
  const digits = digitsOnly(phoneNumber)
  if (!digits) return '请输入手机号'
  return code === MAINLAND && !/^1[3-9]/.test(digits) ? '请输入正确的手机号' : ''
}
