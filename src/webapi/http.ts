import { toast } from 'react-toastify/unstyled'
import type {} from '#bridge/globals'
import { createHttpClient } from '#common/webapi/http-client'
import type { HttpClientContext } from '#common/webapi/types'
import { needSignIn } from './need-sign-in'

/** Names this computer, so one answer of the host is enough. */
let deviceId = ''

const context: HttpClientContext = {
  getToken: () => login.getToken(),
  getJwtToken: () => login.getJwtToken(),
  async getDeviceID() {
    deviceId ||= await api.getDeviceId()
    return deviceId
  },
  generateAuth: (input) => api.generateAuth(input),
  onNeedLogin: needSignIn,
  showToast: (kind, text) => toast[kind](text),
}

/** The page's client of the web API. */
export const { http } = createHttpClient(() => hostChannel.environment, {}, context)

/**
 * For what only a signed-in user has. Without one a call fails before it leaves, instead of asking
 * somebody to sign in who has just signed out.
 */
export const userHttp = http.create(
  {},
  {
    ...context,
    async getToken() {
      const token = await login.getToken()
      if (token) return token
      throw new Error('Nobody is signed in')
    },
  },
)
