import { vi } from 'vitest'

/** The files of a worker share its process, but none finds the modules that another has used. */
vi.resetModules()
