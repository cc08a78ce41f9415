import type { AccountForm } from '../../account-requests'
import { signInDots } from '../../sign-in-dots'
import { FAILED } from '../../sign-in-reply'
import type { ServerFailure } from '../LoginErrorTip'
import { useLoginDialogStore } from '../store/LoginStoreProvider'

interface Statistics {
  /** How the user signs in. */
  _log_type: string
  /** Where the reply says why it refused. */
  reasonIn: 'msg' | 'data'
}

/** Signs in with an account form, and completes with the refusal to show, if any. */
export function useAccountLogin({ _log_type, reasonIn }: Statistics) {
  const login = useLoginDialogStore((store) => store.login)
  const isBusy = useLoginDialogStore((store) => store.loginProcessing)

  const signIn = async (form: AccountForm): Promise<ServerFailure | undefined> => {
    const result = await login(form)
    if (!result) return undefined
    if (result.isSuccess) {
      signInDots.Point_LoginSuccess_Dot({ _log_type })
      return undefined
    }
    const reason = result[reasonIn]
    const _fail_reason = typeof reason === 'string' && reason ? reason : FAILED
    signInDots.Point_LoginFail_Dot({ _log_type, _fail_reason })
    return { error: result.error, data: result.data || result.msg }
  }
  return { isBusy, signIn }
}
