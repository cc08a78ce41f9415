import { rmSync } from 'node:fs'

/** Of an application that has just ended: its browser may still be writing there. */
export function removeFolder(/** @type {string} */ folder, attempts = 50) {
  try {
    rmSync(folder, { recursive: true, force: true })
  } catch (error) {
    if (attempts === 0) throw error
    Atomics.wait(new Int32Array(new SharedArrayBuffer(4)), 0, 0, 100)
    removeFolder(folder, attempts - 1)
  }
}
