import { normalizeAccelerator } from './accelerator.ts'
import { application } from './application.ts'

const callbacks = new Map<string, () => void>()
let suspended = false

function keysOf(accelerator: string): string {
  const keys = normalizeAccelerator(accelerator)
  if (keys) return keys
  throw new TypeError(
    `Error processing argument at index 0, conversion failure from ${accelerator}`,
  )
}

function requireReady(): void {
  if (!application.isReady()) {
    throw new Error('globalShortcut cannot be used before the app is ready')
  }
}

function register(accelerator: string, callback: () => void): boolean {
  const keys = keysOf(accelerator)
  requireReady()
  if (suspended || callbacks.has(keys)) return false
  callbacks.set(keys, callback)
  return true
}

export const globalShortcut = {
  register,
  registerAll(accelerators, callback) {
    const registered: string[] = []
    for (const accelerator of accelerators) {
      if (register(accelerator, callback)) {
        registered.push(accelerator)
        continue
      }
      for (const earlier of registered) callbacks.delete(keysOf(earlier))
      return
    }
  },
  isRegistered: (accelerator) => callbacks.has(keysOf(accelerator)),
  unregister(accelerator) {
    const keys = keysOf(accelerator)
    requireReady()
    callbacks.delete(keys)
  },
  unregisterAll() {
    requireReady()
    callbacks.clear()
  },
  isSuspended: () => suspended,
  setSuspended(suspend) {
    suspended = suspend
  },
} satisfies Electron.GlobalShortcut

/** Presses the keys as a person would; false where no shortcut of the application answers. */
export function pressShortcut(accelerator: string): boolean {
  const callback = suspended ? undefined : callbacks.get(keysOf(accelerator))
  callback?.()
  return callback !== undefined
}
