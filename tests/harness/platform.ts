import { readFile } from 'node:fs/promises'
import { join } from 'node:path'
import { vi } from 'vitest'
import { control } from '../../local/platform/control-client'
import { endChild } from '../../scripts/children.mjs'
import { type Addresses, startPlatform as start } from '../../scripts/platform.mjs'
import { newFolder } from './folders'

/** A line of the platform's request log. */
export interface LoggedRequest {
  host: 'main' | 'pc' | 'passport'
  method: string
  path: string
  /** Those that may be secrets as hashes, see `hashInLog` of the platform. */
  headers: Record<string, string>
  /** Names of the fields: their values may be secrets. */
  query: string[]
  body: string[]
  status: number
}

export type Platform = Awaited<ReturnType<typeof startPlatform>>

export async function startPlatform() {
  const dataFolder = newFolder('platform')
  const printed: string[] = []
  const { child, addresses } = await start(dataFolder, [], (line) => printed.push(line))
  const { account, voice } = addresses
  const readLog = async () => {
    const log = await readFile(join(dataFolder, 'requests.log'), 'utf8').catch(() => '')
    return log.split('\n').filter(Boolean)
  }
  let earlier = 0
  const latest = (pattern: RegExp) =>
    vi.waitFor(() => {
      const found = printed.map((line) => pattern.exec(line)?.[1]).findLast(Boolean)
      if (found) return found
      throw new Error(`The platform printed no ${pattern}, only:\n${printed.join('\n')}`)
    })
  return {
    addresses: addresses as Addresses,
    /** Its name and password sign in. */
    account,
    /** Has the voice client speak to this platform: `setVoiceServers(platform.voice)`. */
    voice,
    control: control(addresses.main),
    /** All requests of this file's tests, so far, of paths that begin like this. */
    async requests(path = '/'): Promise<LoggedRequest[]> {
      const lines = (await readLog()).slice(earlier)
      return lines.map((line) => JSON.parse(line)).filter((line) => line.path.startsWith(path))
    },
    /** Forgets everything, as on its first day. */
    async beginAnew() {
      await control(addresses.main).reset()
      // The invitation to found a channel would lie above other things.
      await control(addresses.main).configure({ selfCreateSwitch: 0 })
      printed.length = 0
      earlier = (await readLog()).length
    },
    /** The latest SMS code for a phone number. */
    smsCode: (phoneNumber: string) =>
      latest(new RegExp(`^SMS code for .* ${phoneNumber}: (\\d+)$`)),
    /** Where the latest QR code leads. */
    scanAddress: () => latest(/^QR code: (.*)$/),
    end: () => endChild(child),
  }
}
