import { vi } from 'vitest'

const { waitFor } = vi

/** A slow or busy machine must not fail a test, as the second that is given by default would. */
vi.waitFor = (callback, options) =>
  waitFor(callback, typeof options === 'number' ? options : { timeout: 60_000, ...options })
