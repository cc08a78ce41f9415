import { mergeConfiguration } from '#common/config/merge'
import { createHttpInstance } from '#common/webapi/http-client'
import type { HttpClientContext } from '#common/webapi/types'
import { generateAuth } from '../engines/sign'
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
