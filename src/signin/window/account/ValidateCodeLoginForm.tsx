/*
 * Signs in with a phone number and the code sent to it, by joining the shared PhoneCodeForm to the
 * account sign-in and to the request that sends a code.
 */
import { loginCaptcha2 } from '../../account-requests'
import { signInDots } from '../../sign-in-dots'
import { PhoneCodeForm } from '../PhoneCodeForm'
import { useAccountLogin } from './useAccountLogin'

export function ValidateCodeLoginForm() {
  const { isBusy, signIn } = useAccountLogin({ _log_type: '4', reasonIn: 'data' })

  return (
    <PhoneCodeForm
      task="登录"
      isBusy={isBusy}
      onSubmit={signIn}
      onSendClick={() =>
        signInDots.Point_200500J01019_Click_dot({ _com_type: '2', _lt_click_id: '2' })
      }
      onSend={async (phone) => {
        const { isSuccess, data } = await loginCaptcha2(phone)
        // Filled in after a success too, but PhoneCodeForm reads it only when isOk is false.
        const errorMsg = typeof data === 'string' ? data : '验证码发送失败'
        return { isOk: isSuccess, errorMsg }
      }}
    />
  )
}
