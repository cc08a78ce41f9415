import { vi } from 'vitest'

const { waitFor } = vi

/** On a busy machine real windows take longer than the second that is given them by default. */
vi.waitFor = (callback, options) =>
  waitFor(callback, typeof options === 'number' ? options : { timeout: 10_000, ...options })
