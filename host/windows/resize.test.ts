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

test.each([
  ['too high', { y: -37, height: 674 }, { y: 30, height: 570 }],
  ['above the top', { y: -37, height: 502 }, { y: 30, height: 502 }],
  ['below the foot', { y: 200, height: 502 }, { y: 98, height: 502 }],
  ['in view', bounds, bounds],
])('a window %s stays on the screen', (_name, place, expected) => {
  const workArea = { x: 0, y: 30, width: 960, height: 570 }
  expect(keepWithin({ ...bounds, ...place }, workArea)).toEqual({ ...bounds, ...expected })
})
