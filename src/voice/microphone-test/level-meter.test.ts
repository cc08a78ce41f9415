import { expect, test } from 'vitest'
import { LevelMeter } from './level-meter'

const block = (value: number) => new Float32Array(128).fill(value)

test('the level rises at once, falls slowly and is told at its interval', () => {
  const meter = new LevelMeter(48_000)
  const told = (count: number) =>
    Array.from({ length: count }, () => meter.take(block(0))).filter(Boolean).length
  expect(meter.take(block(0.5))).toBe(true)
  expect(meter.volume).toBeCloseTo(0.5)
  meter.take(block(0))
  expect(meter.volume).toBeCloseTo(0.4)
  expect(told(375)).toBe(40)
  meter.setInterval(0)
  meter.setInterval(100)
  expect(told(375)).toBeLessThanOrEqual(11)
})
