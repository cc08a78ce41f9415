import { toast } from 'react-toastify/unstyled'
import { createStore } from 'zustand'
import type { SignInData } from '#common/channels/sign-in'
import type { BusMessages } from '#common/channels/window-bus'
import { PcPointServices } from '../../../../analytics/pc-point-services'
import { closeAllModalConfirms } from '../../../../components/ConfirmDialog/modal-confirm'
import { getBridge } from '../../../../services/bridge'
import { LatestLoad } from '../../../../services/latest-load'
import {
  type AccountForm,
  loginCheckV3,
  type SignInResult,
} from '../../../../signin/account-requests'
import {
  clientCodeToLogin,
  getCodeFromClient,
  type RunningClient,
} from '../../../../signin/quick-login'
import { checkPhoneIsBinded, toInlineToken } from './new-user'

const NETWORK_FAILURE = '网络异常，请稍后再试'

const ownWindow = getBridge('loginBox')

export interface LoginStore {
  /** An account form signs in, which can't be broken off. */
  loginProcessing: boolean
  /** The window is covered while it signs in. */
  showLoging: boolean
  /** Signed in, but the host hears of it only once the user has bound a phone or chosen not to. */
  loginData: SignInData | undefined
  /** Gives back what ends the dialog: no answer that comes later counts. */
  init(): () => void
  /** Completes with nothing when the answer came too late. */
  login(form: AccountForm): Promise<SignInResult | undefined>
  loginByPCCode(client: RunningClient): Promise<void>
  afterLoginSuccess(data: SignInData | null): Promise<void>
  continueLogin(): Promise<void>
  onlyBindPhoneSuccess(): Promise<void>
}

/** One showing of the sign-in window. */
export function createLoginStore() {
  const showings = new LatestLoad()
  let isOpen = showings.start()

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
    showings.end()
    await tellHost(type, payload)
    await api.closeWindow()
  }

  return createStore<LoginStore>()((set, get) => ({
    loginProcessing: false,
    showLoging: false,
    loginData: undefined,

    init() {
      isOpen = showings.start()
      // Those of an earlier showing wait until the window is seen.
      toast.dismiss()
      return () => {
        showings.end()
        closeAllModalConfirms()
      }
    },

    async login(form) {
      set({ loginProcessing: true, showLoging: true })
      try {
        const result = await loginCheckV3(form)
        const needsPhone =
          result.isSuccess &&
          form.nicknameOrPhone &&
          !(await checkPhoneIsBinded(toInlineToken(result.data)))
        if (!isOpen()) return undefined
        if (!result.isSuccess) afterLoginFail(result)
        else if (needsPhone) set({ loginData: result.data })
        else get().afterLoginSuccess(result.data)
        return result
      } finally {
        set({ loginProcessing: false, showLoging: false })
      }
    },

    async loginByPCCode({ method, port }) {
      const _log_type = method === 'toolClient' ? '6' : '5'
      const fail = (error: number, data: unknown, _fail_reason = NETWORK_FAILURE) => {
        if (!isOpen()) return
        toast.error(_fail_reason)
        afterLoginFail({ error, data })
        PcPointServices.Point_LoginFail_Dot({ _log_type, _fail_reason })
      }
      set({ showLoging: true })
      try {
        const code = await getCodeFromClient(method, port)
        if (code.error !== 0 || !code.data?.is_login) return
        const { error, data, msg } = await clientCodeToLogin(code.data.code ?? '')
        if (error !== 0) return fail(error, data, msg || undefined)
        PcPointServices.Point_LoginSuccess_Dot({ _log_type })
        get().afterLoginSuccess(data)
      } catch (error) {
        console.warn('Quick login', error)
        fail(-1, NETWORK_FAILURE)
      } finally {
        set({ showLoging: false })
      }
    },

    afterLoginSuccess: (data) => finish('onLoginSuccess', { ...data }),
    continueLogin: () => finish('onLoginSuccess', { ...get().loginData }),
    onlyBindPhoneSuccess: () => finish('onBindPhoneSuccess', {}),
  }))
}
