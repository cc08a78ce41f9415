/*
 * Connects pages with the sign-in code in both directions. Calls from pages go to the login window
 * or to signIn, while changes of the login record and automatic logins are pushed to the main
 * window's page. Login records are cut down by forPages on the way out.
 */
import { LoginEvents, type LoginInfo, type PageLoginInfo } from '#common/ipc/sign-in'
import { loginRecord } from '../signin/login-record'
import { signIn } from '../signin/sign-in'
import type { Main } from '../startup/application'
import { answer, tell } from './answer'

export function answerSignInCalls(main: Main) {
  answer(LoginEvents.SHOW_LOGIN, () => main.prepareLoginWindow().showLogin())
  answer(LoginEvents.BIND_PHONE, () => main.prepareLoginWindow().showBindPhone())
  answer(LoginEvents.REFRESH_TOKEN, async () => forPages(await signIn.refreshToken()))
  answer(LoginEvents.REFRESH_TOKEN_ONCE, async () => forPages(await signIn.refreshToken()))
  answer(LoginEvents.GET_TOKEN, async () => (await signIn.getTokens()).token)
  answer(LoginEvents.GET_JWT_TOKEN, async () => (await signIn.getTokens()).jwt_token)
  answer(LoginEvents.GET_LOGIN_INFO, async () => forPages(await signIn.getLoginInfo()))
  answer(LoginEvents.LOG_OUT, async () => forPages(await signIn.logout()))
  answer(LoginEvents.WAIT_LOGIN_DATA_READY, () => signIn.waitLoginDataReady())
  answer(LoginEvents.DO_LOGIN_SUCCESS, (_caller, data) => signIn.loginSuccess(data))

  // The page is looked up when the event comes, and without a main window the event is dropped.
  // Calling the function twice would add the listeners twice and send each change twice.
  loginRecord.on('change', (info) => {
    const page = main.$mainWin?.webContents
    if (page) tell(page, LoginEvents.ON_LOGIN_INFO_CHANGE, forPages(info))
  })
  signIn.on('autoLoginByPCClient', () => {
    const page = main.$mainWin?.webContents
    if (page) tell(page, LoginEvents.AUTO_LOGIN_BY_PCCLIENT, undefined)
  })
}

/**
 * Takes long_token out of the record and leaves pages only the fact that there is one: a missing
 * token gives isRenewable false.
 */
const forPages = ({ long_token, ...info }: LoginInfo): PageLoginInfo => ({
  ...info,
  isRenewable: Boolean(long_token),
})
