import { toast } from 'react-toastify/unstyled'
import type {} from '#bridge/globals'
import { createHttpClient } from '#common/webapi/http-client'
import { needSignIn } from './need-sign-in'

/** Names this computer, so one answer of the host is enough. */
let deviceId = ''

/** The page's client of the web API. */
export const { http } = createHttpClient(
  () => hostChannel.environment,
  {},
  {
    getToken: () => login.getToken(),
    getJwtToken: () => login.getJwtToken(),
    async getDeviceID() {
      deviceId ||= await api.getDeviceId()
      return deviceId
    },
    generateAuth: (input) => api.generateAuth(input),
    onNeedLogin: needSignIn,
    showToast: (kind, text) => toast[kind](text),
  },
)
