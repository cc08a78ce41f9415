import { vi } from 'vitest'

// The files of a worker share its process, but none finds what another has left behind.
vi.resetModules()
vi.useRealTimers()
vi.unstubAllGlobals()
vi.restoreAllMocks()
