import { createHttpClient } from '#common/webapi/http-client'
import { api } from '../api/api'

/** The bridge's own client of the web API, for uploads, and its reader of configuration files. */
export const { http: mainHttp, jsonp: mainJsonp } = createHttpClient(
  () => hostChannel.environment,
  {},
  {
    getToken: api.getToken,
    getJwtToken: api.getJwtToken,
    getDeviceID: api.getDeviceId,
    generateAuth: api.generateAuth,
  },
)
