import { createHttpClient } from '#common/webapi/http-client'
import { getVersion } from '../config/application'
import { env } from '../config/env'
import { getDeviceID } from '../device/device-id'
import { loadEngine } from '../engines/load'
import { loginRecord } from '../signin/login-record'

const environment = { config: env, version: getVersion() }

/** Calls nothing but the server's clock: without hooks it sends neither tokens nor signature. */
export const { http } = createHttpClient(() => environment)

/** The host's client of the web API, and its reader of configuration files. */
export const { http: mainHttp, jsonp: mainJsonp } = createHttpClient(
  () => environment,
  {},
  {
    getToken: async () => (await loginRecord.read()).token,
    getJwtToken: async () => (await loginRecord.read()).jwt_token,
    getDeviceID: async () => getDeviceID(),
    generateAuth: async (input) => loadEngine('sign').generateAuth(input),
  },
)
