import { LoginEvents } from '#common/ipc/sign-in'
import { loginRecord } from '../signin/login-record'
import { signIn } from '../signin/sign-in'
import type { Main } from '../startup/application'
import { answer, tell } from './answer'

export function answerSignInCalls(main: Main) {
  answer(LoginEvents.SHOW_LOGIN, () => main.prepareLoginWindow().showLogin())
  answer(LoginEvents.BIND_PHONE, () => main.prepareLoginWindow().showBindPhone())
  answer(LoginEvents.REFRESH_TOKEN, () => signIn.refreshToken())
  answer(LoginEvents.REFRESH_TOKEN_ONCE, () => signIn.refreshToken())
  answer(LoginEvents.GET_TOKEN, async () => (await signIn.getTokens()).token)
  answer(LoginEvents.GET_JWT_TOKEN, async () => (await signIn.getTokens()).jwt_token)
  answer(LoginEvents.GET_LOGIN_INFO, () => signIn.getLoginInfo())
  answer(LoginEvents.LOG_OUT, () => signIn.logout())
  answer(LoginEvents.WAIT_LOGIN_DATA_READY, () => signIn.waitLoginDataReady())
  answer(LoginEvents.DO_LOGIN_SUCCESS, (_caller, data) => signIn.loginSuccess(data))

  loginRecord.on('change', (info) => {
    const page = main.$mainWin?.webContents
    if (page) tell(page, LoginEvents.ON_LOGIN_INFO_CHANGE, info)
  })
  signIn.on('autoLoginByPCClient', () => {
    const page = main.$mainWin?.webContents
    if (page) tell(page, LoginEvents.AUTO_LOGIN_BY_PCCLIENT, undefined)
  })
}
