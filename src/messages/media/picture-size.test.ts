import { expect, test } from 'vitest'
import {
  COVER_SIZE,
  calcFaceSize,
  calcImageBoxSize,
  commonVoiceStyle,
  toSize,
} from './picture-size'

test.each([
  [1000, 500, 434, 217],
  [600, 400, 420, 280],
  [30, 20, 60, 40],
  [20, 30, 40, 60],
  [300, 200, 300, 200],
  [434, 10, 2604, 60],
])('a picture of %d × %d is drawn %d × %d', (width, height, drawnWidth, drawnHeight) => {
  expect(calcImageBoxSize({ width, height })).toEqual({ width: drawnWidth, height: drawnHeight })
})

test('it is smaller beside a conversation', () => {
  expect(calcImageBoxSize({ width: 1000, height: 500 }, commonVoiceStyle)).toEqual({
    width: 300,
    height: 150,
  })
  expect(calcImageBoxSize(COVER_SIZE, commonVoiceStyle).height).toBeLessThan(190)
})

test.each([
  [30, 20, 90, 60],
  [200, 100, 150, 75],
  [100, 100, 100, 100],
  [20, 300, 10, 150],
])('a sticker of %d × %d is drawn %d × %d', (width, height, drawnWidth, drawnHeight) => {
  expect(calcFaceSize({ width, height })).toEqual({ width: drawnWidth, height: drawnHeight })
})

test.each([
  ['12', 30, { width: 12, height: 30 }],
  [0, 30, undefined],
  ['1e999', 30, undefined],
  [{}, -3, undefined],
])('a size of %s × %s is one only if both are positive numbers', (width, height, size) => {
  expect(toSize(width, height)).toEqual(size)
})
