import { IPC_EVENT } from '#common/channels/general'
import { BRIDGE, LOOSE } from '#common/channels/loose'
import { createHttpClient } from '#common/webapi/http-client'
import { call } from '../host-link'

/** The bridge's own client of the web API, for uploads. */
export const mainHttp = createHttpClient(
  () => hostChannel.environment,
  {},
  {
    getToken: async () => (await call(BRIDGE.GET_REQUEST_TOKENS)).token,
    getJwtToken: async () => (await call(BRIDGE.GET_REQUEST_TOKENS)).jwt_token,
    getDeviceID: () => call(IPC_EVENT.GET_DEVICE_ID),
    generateAuth: (input) => call(LOOSE.GENERATE_AUTH, input),
  },
)
export const mainJsonp = mainHttp.jsonp
