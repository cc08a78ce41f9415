import { createHttpClient } from '#common/webapi/http-client'
import { api } from '../api/api'

/** The bridge's own client of the web API, for uploads. */
export const mainHttp = createHttpClient(
  () => hostChannel.environment,
  {},
  {
    getToken: api.getToken,
    getJwtToken: api.getJwtToken,
    getDeviceID: api.getDeviceId,
    generateAuth: api.generateAuth,
  },
)
/**
 * Reads configuration files.
 * @planned
 */
export const mainJsonp = mainHttp.jsonp
