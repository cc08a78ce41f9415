import { createStore } from 'zustand'
import type { SignInData } from '#common/ipc/sign-in'
import type { BusMessages } from '#common/ipc/window-bus'
import { notify } from '../../../components/ToastHost/notify'
import { getBridge } from '../../../services/bridge'
import { thisShowing } from '../../../subwindow/showing'
import { type AccountForm, loginCheckV3, type SignInResult } from '../../account-requests'
import { clientCodeToLogin, getCodeFromClient, type RunningClient } from '../../quick-login'
import { signInDots } from '../../sign-in-dots'
import { FAILED } from '../../sign-in-reply'
import { bindPhoneNumber, sendBindPhoneCaptcha } from '../binding/binding-requests'
import { checkPhoneIsBinded, toInlineToken } from './new-user'

const NETWORK_FAILURE = '网络异常，请稍后再试'

const ownWindow = getBridge('loginBox')

interface Running {
  /** An account form signs in or a phone is bound, which can't be broken off. */
  loginProcessing: boolean
  /** Somebody is being signed in, and the window is covered. */
  showLoging: boolean
}

const IDLE: Running = { loginProcessing: false, showLoging: false }

export interface LoginStore extends Running {
  /** Signed in, but the host hears of it only once the user has bound a phone or chosen not to. */
  loginData: SignInData | undefined
  /** Completes with nothing when the answer came too late. */
  login(form: AccountForm): Promise<SignInResult | undefined>
  loginByPCCode(client: RunningClient): Promise<void>
  afterLoginSuccess(data: SignInData): Promise<void>
  continueLogin(): Promise<void>
  sendBindPhoneCaptcha(phone: string, areaCode: string): ReturnType<typeof sendBindPhoneCaptcha>
  bindPhoneNumber(captcha: string): ReturnType<typeof bindPhoneNumber>
  onlyBindPhoneSuccess(): Promise<void>
}

/** One showing of the sign-in window. */
export function createLoginStore() {
  const showing = thisShowing()
  let hasResult = false
  const isOpen = () => !hasResult && !showing.aborted

  async function tellHost<Type extends keyof BusMessages>(type: Type, payload: BusMessages[Type]) {
    try {
      await ownWindow.windowBroadcast.sendMessage(type, payload)
    } catch (error) {
      console.warn(type, error)
    }
  }

  /** The window stays, so that the user can try again. */
  const afterLoginFail = ({ error, data }: { error: number; data?: unknown }) =>
    tellHost('onLoginFail', { error, data })

  /** The first result counts. The window closes whether or not the host could be told. */
  const finish: typeof tellHost = async (type, payload) => {
    if (!isOpen()) return
    hasResult = true
    await tellHost(type, payload)
    await api.closeWindow()
  }

  return createStore<LoginStore>()((set, get) => {
    /** Nothing in the window can be used while the task runs, so that there is never a second one. */
    async function run<Result>(what: Partial<Running>, task: () => Promise<Result>) {
      set(what)
      try {
        return await task()
      } finally {
        set(IDLE)
      }
    }

    return {
      ...IDLE,
      loginData: undefined,

      login: (form) =>
        run({ loginProcessing: true, showLoging: true }, async () => {
          const result = await loginCheckV3(form)
          const needsPhone =
            result.isSuccess &&
            form.nicknameOrPhone &&
            !(await checkPhoneIsBinded(toInlineToken(result.data)))
          if (!isOpen()) return undefined
          if (!result.isSuccess) afterLoginFail(result)
          // In one step: the form that follows takes the focus, which nothing busy can have.
          else if (needsPhone) set({ ...IDLE, loginData: result.data })
          else get().afterLoginSuccess(result.data)
          return result
        }),

      loginByPCCode: ({ method, port }) =>
        run({ showLoging: true }, async () => {
          const _log_type = method === 'toolClient' ? '6' : '5'
          const fail = (error: number, data: unknown, _fail_reason = NETWORK_FAILURE) => {
            if (!isOpen()) return
            notify('error', _fail_reason)
            afterLoginFail({ error, data })
            signInDots.Point_LoginFail_Dot({ _log_type, _fail_reason })
          }
          try {
            const code = await getCodeFromClient(method, port)
            if (!isOpen()) return
            if (code.error !== 0 || !code.data?.is_login) {
              notify('error', code.msg || FAILED)
              return
            }
            const { error, data, msg } = await clientCodeToLogin(code.data.code ?? '')
            if (error !== 0 || !data) return fail(error, data, msg || undefined)
            if (!isOpen()) return
            signInDots.Point_LoginSuccess_Dot({ _log_type })
            get().afterLoginSuccess(data)
          } catch (error) {
            console.warn('Quick login', error)
            fail(-1, NETWORK_FAILURE)
          }
        }),

      afterLoginSuccess: (data) => finish('onLoginSuccess', { ...data }),
      continueLogin: () => finish('onLoginSuccess', { ...get().loginData }),

      sendBindPhoneCaptcha: (phone, areaCode) =>
        sendBindPhoneCaptcha(phone, areaCode, get().loginData),
      bindPhoneNumber: (captcha) =>
        run({ loginProcessing: true }, () => bindPhoneNumber(captcha, get().loginData)),
      onlyBindPhoneSuccess: () => finish('onBindPhoneSuccess', {}),
    }
  })
}
