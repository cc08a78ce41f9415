/** What a meter knows of a sound. All values are 0 at silence. */
export interface SoundLevels {
  /** Root mean square of the last samples, which go from -1 to 1. */
  instant: number
  /** Follows `instant` slowly. */
  slow: number
  /** The share of the samples that are as loud as can be. */
  clip: number
  /** Of `instant`, up to 90.3. */
  db: number
  /** Smoothed, in decibels up to 90.3. */
  energy: number
}

const FULL_SCALE = 32767

export function measureLoudness(samples: ArrayLike<number>, levels: SoundLevels): void {
  let sum = 0
  let clipped = 0
  for (let index = 0; index < samples.length; index++) {
    const sample = samples[index] ?? 0
    sum += sample * sample
    if (Math.abs(sample) > 0.99) clipped++
  }
  levels.instant = Math.sqrt(sum / samples.length)
  levels.slow = 0.95 * levels.slow + 0.05 * levels.instant
  levels.clip = clipped / samples.length
  levels.db = 20 * Math.log10(FULL_SCALE * levels.instant + 1)
}

/** Pure silence has the energy -Infinity. */
export function measureEnergy(samples: ArrayLike<number>, levels: SoundLevels): void {
  let sum = 0
  for (let index = 0; index < samples.length; index++) {
    sum += ((samples[index] ?? 0) * FULL_SCALE) ** 2
  }
  const energy = samples.length ? 10 * Math.log10(sum / samples.length) : 0
  levels.energy = levels.energy ? 0.7 * levels.energy + 0.3 * energy : energy
}
