import { expect, test } from 'vitest'
import { formatReductionValue } from './numbers'

test.each([
  [12345, { ratio: 10_000 }, 1.2],
  [2.5, { ratio: 1, decimal: 0, rounding: true }, 3],
  [115, { decimal: 2 }, 1.15],
  [4.35, { ratio: 1, decimal: 2 }, 4.35],
  [1.005, { ratio: 1, decimal: 2, rounding: true }, 1.01],
  [1.2399, { ratio: 1, decimal: 2 }, 1.23],
])('%s with %o is %s', (value, options, reduced) => {
  expect(formatReductionValue(value, options)).toBe(reduced)
})
