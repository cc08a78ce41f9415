import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, afterEach, beforeAll } from 'vitest'
import { control } from './control-client'
import { type RunningPlatform, startPlatform } from './platform'
import { signedInClient } from './web-api-client'

/** A platform that a test file has for itself; what one test ordered of it ends with that test. */
export function ownPlatform() {
  const dataDir = mkdtempSync(join(tmpdir(), 'platform-'))
  let running: RunningPlatform
  beforeAll(async () => {
    running = await startPlatform({ dataDir })
  })
  afterEach(() => control(running.addresses.main).reset())
  afterAll(async () => {
    await running.close()
    rmSync(dataDir, { recursive: true })
  })
  return {
    get addresses() {
      return running.addresses
    },
    get control() {
      return control(running.addresses.main)
    },
    /** What its channel server answers this user. */
    async as(uid: number) {
      const { http } = await signedInClient(running.addresses, uid)
      const path = '/japi/channel/pc/'
      return {
        // biome-ignore lint/suspicious/noExplicitAny: tests look at what they expect.
        get: (route: string, params: object = {}) => http.get<any>(path + route, { params }),
        post: (route: string, fields: object) => http.post(path + route, fields),
      }
    },
  }
}
