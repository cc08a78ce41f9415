import { expect, test } from 'vitest'
import { toNicknameOrPhone } from './nickname-or-phone'

test.for([
  ['138 0000 0002', '13800000002'],
  ['+8613800000001', '13800000001'],
  [' +86 138-0000-0001 ', '13800000001'],
  [' 夏天的汽水 ', '夏天的汽水'],
  ['夏天 的汽水', '夏天 的汽水'],
  // Nicknames too.
  ['2024-12-31', '2024-12-31'],
  ['1-2-3', '1-2-3'],
] as const)('"%s" signs in as "%s"', ([typed, name]) => {
  expect(toNicknameOrPhone(typed)).toBe(name)
})
