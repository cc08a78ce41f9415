import { expect, test, vi } from 'vitest'
import { keepCentre, keepWithin } from './resize'

vi.mock('electron', () => ({}))

const bounds = { x: 100, y: 100, width: 576, height: 334 }

test.each([
  ['grows to both sides', { width: 608, height: 502 }, { x: 84, y: 16, width: 608, height: 502 }],
  ['rounds half a pixel up', { width: 579 }, { x: 99, y: 100, width: 579, height: 334 }],
  ['stays without a new size', {}, bounds],
])('a resized window %s', (_name, size, expected) => {
  expect(keepCentre(bounds, size)).toEqual(expected)
})

test('a window is no higher than the screen', () => {
  const workArea = { x: 0, y: 30, width: 960, height: 570 }
  const page = { x: 200, y: -37, width: 522, height: 674 }
  expect(keepWithin(page, workArea)).toEqual({ x: 200, y: 30, width: 522, height: 570 })
  expect(keepWithin(bounds, workArea)).toEqual(bounds)
})
