import { IPC_EVENT } from '#common/ipc/general'
import { PAGE_NEEDS } from '#common/ipc/page-needs'
import { createHttpClient } from '#common/webapi/http-client'
import { login } from '../api/login'
import { call } from '../host-link'

/** The bridge's own client of the web API, for uploads, and its reader of configuration files. */
export const { http: mainHttp, jsonp: mainJsonp } = createHttpClient(
  () => hostChannel.environment,
  {},
  {
    getToken: login.getToken,
    getJwtToken: login.getJwtToken,
    getDeviceID: () => call(IPC_EVENT.GET_DEVICE_ID),
    generateAuth: (input) => call(PAGE_NEEDS.GENERATE_AUTH, input),
  },
)
