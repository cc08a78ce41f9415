/*
 * Checks how typed or pasted text becomes an area code and a number, and which problem is then
 * reported. The second group covers input that has to leave the field as it was.
 */
import { expect, test } from 'vitest'
import { checkPhone, readPhone } from './phone-number'

// Each row holds the chosen code, the text, then the expected code, number and problem. A code in
// the text wins over the chosen one: "(+1264) 497-2518" under 86 gives 1264 and 4972518.
test.for([
  ['86', '13800000001', '86', '138 0000 0001', ''],
  ['86', '1380', '86', '138 0', ''],
  ['86', '+86 138-0000-0001', '86', '138 0000 0001', ''],
  ['86', '0086-13800000001', '86', '138 0000 0001', ''],
  ['86', '8613800000001', '86', '138 0000 0001', ''],
  ['86', '2025550103', '86', '202 5550 103', '请输入正确的手机号'],
  ['86', 'none', '86', '', '请输入手机号'],
  ['86', '+1 202 555 0103', '1', '2025550103', ''],
  ['86', '(+1264) 497-2518', '1264', '4972518', ''],
  ['1', '(202) 555-0103', '1', '2025550103', ''],
  ['1', '+1 (202) 555-0103', '1', '2025550103', ''],
  ['1', '+86 13800000001', '86', '138 0000 0001', ''],
  ['1', '0044 20 7946 0000', '44', '2079460000', ''],
  ['1', '', '1', '', '请输入手机号'],
] as const)('under +%s "%s" is +%s %s', ([chosen, typed, code, phoneNumber, problem]) => {
  const phone = readPhone({ code: chosen, phoneNumber: '' }, typed)
  expect(phone).toEqual({ code, phoneNumber })
  expect(checkPhone(phone)).toBe(problem)
})

// Among these are a number with twelve digits where 86 takes eleven, and a second number pasted
// behind a full one.
test.for(['138 90000 0001', '138 0000 0001+1 202 555 0103', '+999 123456', '+86 138000000012'])(
  '"%s" changes nothing',
  (typed) => {
    const before = { code: '86', phoneNumber: '138 0000 0001' }
    expect(readPhone(before, typed)).toEqual(before)
  },
)
