import { LoginEvents, type SignInData } from '#common/ipc/sign-in'
import { call } from '../host-link'

export const login = {
  showLogin: () => call(LoginEvents.SHOW_LOGIN),
  showBindPhone: () => call(LoginEvents.BIND_PHONE),
  refreshToken: () => call(LoginEvents.REFRESH_TOKEN),
  refreshTokenOnce: () => call(LoginEvents.REFRESH_TOKEN_ONCE),
  getToken: () => call(LoginEvents.GET_TOKEN),
  getJwtToken: () => call(LoginEvents.GET_JWT_TOKEN),
  getLoginInfo: () => call(LoginEvents.GET_LOGIN_INFO),
  waitLoginDataReady: () => call(LoginEvents.WAIT_LOGIN_DATA_READY),
  logout: () => call(LoginEvents.LOG_OUT),
  loginSuccess: (data: SignInData) => call(LoginEvents.DO_LOGIN_SUCCESS, data),
}

export type LoginBridge = typeof login
