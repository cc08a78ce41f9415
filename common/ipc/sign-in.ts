export const LoginEvents = {
  SHOW_LOGIN: '@loginEvents/showLogin',
  BIND_PHONE: '@loginEvents/bindPhone',
  REFRESH_TOKEN: '@loginEvents/refreshToken',
  REFRESH_TOKEN_ONCE: '@loginEvents/refreshTokenOnce',
  GET_TOKEN: '@loginEvents/getToken',
  GET_JWT_TOKEN: '@loginEvents/getJwtToken',
  GET_LOGIN_INFO: '@loginEvents/getLoginInfo',
  LOG_OUT: '@loginEvents/logOut',
  WAIT_LOGIN_DATA_READY: '@loginEvents/waitLoginDataReady',
  AUTO_LOGIN_BY_PCCLIENT: '@loginEvents/autoLoginByPcClient',
  DO_LOGIN_SUCCESS: '@loginEvents/doLoginSuccess',
  ON_LOGIN_INFO_CHANGE: '@loginEvents/onLoginInfoChange',
} as const

/** What host and pages know of the sign-in. An empty token means that nobody is signed in. */
interface SignInRecord {
  token: string
  jwt_token: string
  short_token?: string
  uid?: string | number
  biz_type?: number
  client_type?: string | number
  long_token_id?: string | number
  /** Seconds on the server's clock. */
  expire_in?: number
  did?: string
  version?: string
  [field: string]: unknown
}

/** The record as the host holds it. */
export interface LoginInfo extends SignInRecord {
  long_token: string
}

/** The record as pages get it: the lasting token, which renews the others, stays with the host. */
export interface PageLoginInfo extends SignInRecord {
  isRenewable: boolean
}

/** What the passport hands out at a sign-in or a refresh. */
export interface SignInData {
  short_token: Record<string, unknown>
  long_token: string
  jwt_token: string
}

export interface ShowLoginResult {
  isSuccess: boolean
  isCancel?: boolean
  payload: unknown
}

export interface SignInCalls {
  [LoginEvents.SHOW_LOGIN]: () => ShowLoginResult
  [LoginEvents.BIND_PHONE]: () => boolean
  [LoginEvents.REFRESH_TOKEN]: () => PageLoginInfo
  [LoginEvents.REFRESH_TOKEN_ONCE]: () => PageLoginInfo
  [LoginEvents.GET_TOKEN]: () => string
  [LoginEvents.GET_JWT_TOKEN]: () => string
  [LoginEvents.GET_LOGIN_INFO]: () => PageLoginInfo
  [LoginEvents.LOG_OUT]: () => PageLoginInfo
  [LoginEvents.WAIT_LOGIN_DATA_READY]: () => { needAutoLoginByPCClient: boolean }
  [LoginEvents.DO_LOGIN_SUCCESS]: (data: SignInData) => void
}

export interface SignInEvents {
  [LoginEvents.AUTO_LOGIN_BY_PCCLIENT]: undefined
  [LoginEvents.ON_LOGIN_INFO_CHANGE]: PageLoginInfo
}
