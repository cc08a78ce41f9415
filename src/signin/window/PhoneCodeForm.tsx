import { isEqual } from 'es-toolkit'
import type { ReactNode } from 'react'
import { HoverPanel } from '../../components/HoverPanel/HoverPanel'
import { notify } from '../../components/ToastHost/notify'
import { getSetting } from '../../services/settings'
import { thisShowing } from '../../subwindow/showing'
import { CheckedForm, type CheckedFormProps } from './CheckedForm'
import { CaptchaCodeInput, checkCode } from './fields/CaptchaCodeInput'
import { PhoneNumberInput } from './fields/PhoneNumberInput'
import { checkPhone, digitsOnly, NO_PHONE, type PhoneValue } from './fields/phone-number'
import { useFields } from './fields/useFields'
import type { ServerFailure } from './LoginErrorTip'

export interface PhoneNumber {
  /** Digits only. */
  phoneNum: string
  areaCode: string
}

interface PhoneCodeFormProps extends Pick<CheckedFormProps<object>, 'task' | 'isBusy'> {
  onSubmit: (form: PhoneNumber & { phoneCaptcha: string }) => Promise<ServerFailure | undefined>
  /** The button was clicked, whether or not there is a number to send a code to. */
  onSendClick: () => void
  /** Completes with whether a code is on its way, or what to tell the user if not. */
  onSend: (phone: PhoneNumber) => Promise<{ isOk: boolean; errorMsg: string }>
  /** The way out, if there is one here. */
  leave?: ReactNode
}

/** A phone number and the code that was sent to it. */
export function PhoneCodeForm({
  onSubmit,
  onSendClick,
  onSend,
  leave,
  ...form
}: PhoneCodeFormProps) {
  const fields = useFields(
    { phoneNum: NO_PHONE, phoneCaptcha: '' },
    { phoneNum: checkPhone, phoneCaptcha: checkCode },
  )
  const { code, phoneNumber } = fields.values.phoneNum
  const phone = { phoneNum: digitsOnly(phoneNumber), areaCode: code }

  const phoneField = fields.field('phoneNum')
  const codeField = fields.field('phoneCaptcha')
  const changePhone = (changed: PhoneValue) => {
    phoneField.onChange(changed)
    // The code went to the number that stood here.
    if (!isEqual(changed, phoneField.value)) codeField.onChange('')
  }

  const send = async () => {
    onSendClick()
    if (fields.check(['phoneNum'])) return false
    const showing = thisShowing()
    const { isOk, errorMsg } = await onSend(phone)
    if (!isOk && errorMsg && !showing.aborted) notify('error', errorMsg)
    return isOk
  }

  return (
    <CheckedForm
      {...form}
      name="validateCodeLogin"
      fields={fields}
      onSubmit={({ phoneCaptcha }) => onSubmit({ ...phone, phoneCaptcha })}
      links={
        <>
          <CodeHelp />
          {leave}
        </>
      }
    >
      <PhoneNumberInput {...phoneField} onChange={changePhone} autoFocus />
      <CaptchaCodeInput {...codeField} recipient={`${code} ${phoneNumber}`} onSend={send} />
    </CheckedForm>
  )
}

function CodeHelp() {
  return (
    <HoverPanel trigger="收不到验证码">
      <span>收不到验证码可尝试以下方案：</span>
      <span>1.通信网络异常请重启手机</span>
      <span>2.查看手机设置-信息-黑名单</span>
      <span>3.检查是否有安全软件拦截了验证码</span>
      <span>4.将SIM卡换到其他手机上尝试</span>
      <span>5.联系手机号码运营商进行咨询</span>
      <span>
        以上方式均无法解决，可选择其他登录方式，或
        <a href={getSetting('KE_FU_URL')} target="_blank" rel="noreferrer">
          联系客服
        </a>
      </span>
    </HoverPanel>
  )
}
