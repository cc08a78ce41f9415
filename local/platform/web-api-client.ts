import { mergeConfiguration } from '#common/config/merge'
import { createHttpInstance } from '#common/webapi/http-client'
import type { HttpClientContext } from '#common/webapi/types'
import { generateAuth } from '../engines/sign'
import { control } from './control-client'
import type { Addresses } from './hosts'

/** Calls a platform as the application does, for tests. */
export function webApiClient(localPlatform: Addresses, hooks?: HttpClientContext) {
  const environment = {
    config: mergeConfiguration({ system: 'linux', localPlatform }),
    version: '1.6.4',
  }
  return createHttpInstance(
    () => environment,
    {},
    { generateAuth: async (input) => generateAuth(input), ...hooks },
  )
}

/** The same as a user, signed in on a device of its own. */
export async function signedInClient(addresses: Addresses, uid: number) {
  const { short_token, jwt_token } = await control(addresses.main).signIn(uid)
  const token = `${short_token.short_token}`
  const getJwtToken = async () => jwt_token
  return { token, http: webApiClient(addresses, { getToken: async () => token, getJwtToken }) }
}
