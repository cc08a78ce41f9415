import { vi } from 'vitest'
import { mergeConfiguration } from '#common/config/merge'
import { generateAuth } from '../../local/engines/sign'
import type { Platform } from './platform'

/** Lets the page's services run in the test itself and call the platform, signed in as this user. */
export async function connectServices(platform: Platform, uid?: number): Promise<void> {
  const device = uid ? await platform.control.signIn(uid) : undefined
  const config = mergeConfiguration({ system: 'linux', localPlatform: platform.addresses })
  vi.stubGlobal('hostChannel', { environment: { config, version: '1.6.4' } })
  vi.stubGlobal('login', {
    getToken: async () => device?.short_token.short_token ?? '',
    getJwtToken: async () => device?.jwt_token ?? '',
  })
  vi.stubGlobal('api', {
    getDeviceId: async () => '1',
    generateAuth: async (input: Parameters<typeof generateAuth>[0]) => generateAuth(input),
  })
}
