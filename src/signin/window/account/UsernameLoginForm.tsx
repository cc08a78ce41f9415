/*
 * Signs in with a nickname or phone number and a password. useFields holds and checks the two
 * texts, and CheckedForm hands them on to signIn under the names they have here, so renaming a
 * field changes what is sent.
 */
import { CheckedForm } from '../CheckedForm'
import { PasswordInput } from '../fields/PasswordInput'
import { TextInput } from '../fields/TextInput'
import { required, useFields } from '../fields/useFields'
import { TextButton } from '../TextButton'
import { ForgotPasswordLink } from './ForgotPasswordLink'
import { useAccountLogin } from './useAccountLogin'

interface UsernameLoginFormProps {
  isHidden: boolean
  onOverseas: () => void
}

export function UsernameLoginForm({ isHidden, onOverseas }: UsernameLoginFormProps) {
  // For this form the failure statistics take the reason from the reply's msg; the forms that sign
  // in by phone take it from data.
  const { isBusy, signIn } = useAccountLogin({ _log_type: '2', reasonIn: 'msg' })
  const fields = useFields(
    { nicknameOrPhone: '', password: '' },
    {
      // Spaces alone count as nothing typed: "  " becomes "" before required looks at it. The
      // trimmed text serves this check only.
      nicknameOrPhone: (name) => required('请输入手机号或昵称')(name.trim()),
      password: required('请输入密码'),
    },
  )
  return (
    <CheckedForm
      name="usernameLoginForm"
      isHidden={isHidden}
      fields={fields}
      task="登录"
      isBusy={isBusy}
      onSubmit={signIn}
      links={
        <>
          <TextButton onClick={onOverseas}>海外手机号登录</TextButton>
          <ForgotPasswordLink _lt_click_id="2" />
        </>
      }
    >
      <TextInput
        {...fields.field('nicknameOrPhone')}
        placeholder="请输入手机号或昵称"
        maxLength={30}
        autoComplete="username"
        autoFocus
      />
      <PasswordInput {...fields.field('password')} />
    </CheckedForm>
  )
}
