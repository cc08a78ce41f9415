import { expect, test } from 'vitest'
import { measureEnergy, measureLoudness } from './levels'

const silence = { instant: 0, slow: 0, clip: 0, db: 0, energy: 0 }
const buffer = (...samples: number[]) => Float32Array.from(samples)

test('loudness is that of the last buffer, and follows slowly', () => {
  const levels = { ...silence }
  measureLoudness(buffer(0.2, -0.2, 0.2, -0.2), levels)
  expect(levels.instant).toBeCloseTo(0.2)
  expect(levels.slow).toBeCloseTo(0.01)
  expect(levels.db).toBeCloseTo(76.33, 2)
  measureLoudness(buffer(0.985, 0.991, -1, 0), levels)
  expect(levels.clip).toBe(0.5)
  measureLoudness(buffer(0, 0), levels)
  expect(levels).toMatchObject({ instant: 0, clip: 0, db: 0, energy: 0 })
})

test('energy is smoothed until it is read', () => {
  const levels = { ...silence }
  measureEnergy(buffer(1, -1), levels)
  expect(levels.energy).toBeCloseTo(90.31, 2)
  measureEnergy(buffer(0.1, -0.1), levels)
  expect(levels.energy).toBeCloseTo(0.7 * 90.31 + 0.3 * 70.31, 1)
  expect(levels).toMatchObject({ instant: 0, slow: 0, clip: 0, db: 0 })
  levels.energy = 0
  measureEnergy(buffer(0, 0), levels)
  expect(levels.energy).toBe(Number.NEGATIVE_INFINITY)
})
