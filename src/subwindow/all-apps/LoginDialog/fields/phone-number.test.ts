/*
 * Formats each typed number and then checks the shown text, not the typed one.
 */
import { expect, test } from 'vitest'
import { checkPhone, formatPhoneNumber } from './phone-number'

// The columns are code, typed text, shown text and problem, where '' means none. "1380" passes
// because checkPhone looks at the first two digits, not at the length.
test.for([
  ['86', '13800000001', '138 0000 0001', ''],
  ['86', '138-0000-0001 2', '138 0000 0001', ''],
  ['86', '1380', '138 0', ''],
  ['86', '+86 138 0000 0001', '138 0000 0001', ''],
  ['86', '0086-13800000001', '138 0000 0001', ''],
  ['86', '2025550103', '202 5550 103', '请输入正确的手机号'],
  ['86', 'none', '', '请输入手机号'],
  ['1', '(202) 555-0103', '2025550103', ''],
  ['1', '+1 (202) 555-0103', '2025550103', ''],
  ['44', '0044 20 7946 0000', '2079460000', ''],
  ['1', '', '', '请输入手机号'],
] as const)('+%s %s is shown as "%s"', ([code, typed, shown, problem]) => {
  const phoneNumber = formatPhoneNumber(code, typed)
  expect(phoneNumber).toBe(shown)
  expect(checkPhone({ code, phoneNumber })).toBe(problem)
})
