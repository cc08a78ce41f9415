import { expect, test } from 'vitest'
import { keepCentre } from './resize'

const bounds = { x: 100, y: 100, width: 576, height: 334 }

test.each([
  ['grows to both sides', { width: 608, height: 502 }, { x: 84, y: 16, width: 608, height: 502 }],
  ['rounds half a pixel up', { width: 579 }, { x: 99, y: 100, width: 579, height: 334 }],
  ['stays without a new size', {}, bounds],
])('a resized window %s', (_name, size, expected) => {
  expect(keepCentre(bounds, size)).toEqual(expected)
})
