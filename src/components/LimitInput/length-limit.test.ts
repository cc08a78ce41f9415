import { expect, test } from 'vitest'
import { keepWithin } from './length-limit'

/** Counts as the server does: a Chinese character as two. */
const bytes = {
  customCalcStrLength: true,
  customCalcFn: (text: string) => [...text].reduce((sum, sign) => sum + (sign > 'ÿ' ? 2 : 1), 0),
  customCalcRealLengthFn: (_text: string, limit: number) => Math.floor(limit / 2),
}

test.each([
  ['my channel ', { maxlength: 10 }, 'my channel '],
  ['七个字的名称啊', { maxlength: 6 }, '七个字的名称'],
  ['七个字的名称啊', { maxlength: 8, ...bytes }, '七个字的'],
  ['12345678', { maxlength: 8, ...bytes }, '12345678'],
  ['ab😀', { maxlength: 3 }, 'ab'],
])('of "%s" within %o remains "%s"', (typed, limit, kept) => {
  expect(keepWithin(limit, typed)).toBe(kept)
})
