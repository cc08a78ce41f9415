import { vi } from 'vitest'
import { mergeConfiguration } from '#common/config/merge'
import { generateAuth } from '../../local/engines/sign'
import type { Platform } from './platform'

/** Lets the page's services run in the test itself and call the platform, signed in as this user. */
export async function connectServices(platform: Platform, uid?: number): Promise<void> {
  const token = uid ? (await platform.control.signIn(uid)).short_token.short_token : ''
  const config = mergeConfiguration({ system: 'linux', localPlatform: platform.addresses })
  vi.stubGlobal('hostChannel', { environment: { config, version: '1.6.4' } })
  vi.stubGlobal('login', { getToken: async () => token, getJwtToken: async () => '' })
  vi.stubGlobal('api', {
    getDeviceId: async () => '1',
    generateAuth: async (input: Parameters<typeof generateAuth>[0]) => generateAuth(input),
  })
}
