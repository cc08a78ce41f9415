/*
 * Signs in with a phone number, its area code and a password. useFields holds and checks both
 * fields, CheckedForm gets them with the submit handler, and useAccountLogin sends the result and
 * returns the refusal to show. The parent decides through isHidden whether the form is in view.
 */
import { CheckedForm } from '../CheckedForm'
import { PasswordInput } from '../fields/PasswordInput'
import { PhoneNumberInput } from '../fields/PhoneNumberInput'
import { checkPhone, digitsOnly, NO_PHONE } from '../fields/phone-number'
import { required, useFields } from '../fields/useFields'
import { TextButton } from '../TextButton'
import { ForgotPasswordLink } from './ForgotPasswordLink'
import { useAccountLogin } from './useAccountLogin'

interface OverseasPhoneLoginFormProps {
  isHidden: boolean
  onUsername: () => void
}

export function OverseasPhoneLoginForm({ isHidden, onUsername }: OverseasPhoneLoginFormProps) {
  const { isBusy, signIn } = useAccountLogin({ _log_type: '3', reasonIn: 'data' })
  // The phone field is one value made of code and number, so both change and are checked together.
  // The number may hold spaces for reading, such as "138 0000 0001", which is why submitting
  // passes it through digitsOnly.
  const fields = useFields(
    { phoneNum: NO_PHONE, password: '' },
    { phoneNum: checkPhone, password: required('请输入密码') },
  )
  return (
    <CheckedForm
      name="overseasPhoneLogin"
      isHidden={isHidden}
      fields={fields}
      task="登录"
      isBusy={isBusy}
      onSubmit={({ phoneNum: { code, phoneNumber }, password }) =>
        signIn({ phoneNum: digitsOnly(phoneNumber), areaCode: code, password })
      }
      links={
        <>
          <TextButton onClick={onUsername}>昵称密码登录</TextButton>
          <ForgotPasswordLink _lt_click_id="1" />
        </>
      }
    >
      <PhoneNumberInput {...fields.field('phoneNum')} />
      <PasswordInput {...fields.field('password')} />
    </CheckedForm>
  )
}
