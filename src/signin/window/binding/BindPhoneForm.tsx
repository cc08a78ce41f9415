/*
 * Binds a phone number by a code, either as a step of signing in or on its own for a user who is
 * signed in already. PhoneCodeForm collects number and code; sendCode and bind pass them to the
 * store, which does the requests. Between the two, a ref remembers the number that got the latest
 * code, and bind refuses any other. Success continues the sign-in or ends the binding, depending
 * on isOnlyBindPhone.
 */
import { isEqual } from 'es-toolkit'
import { useEffect, useRef } from 'react'
import { signInDots } from '../../sign-in-dots'
import { PhoneCodeForm, type PhoneNumber } from '../PhoneCodeForm'
import { useLoginDialogStore } from '../store/LoginStoreProvider'
import { TextButton } from '../TextButton'
import styles from './BindPhoneForm.module.css'

interface BindPhoneFormProps {
  /** The user is signed in already and came for this alone. */
  isOnlyBindPhone?: boolean
}

const sendClickDot = signInDots.Point_200500J0101A_Click_dot

export function BindPhoneForm({ isOnlyBindPhone = false }: BindPhoneFormProps) {
  const isBinding = useLoginDialogStore((store) => store.loginProcessing)
  const sendBindPhoneCaptcha = useLoginDialogStore((store) => store.sendBindPhoneCaptcha)
  const bindPhoneNumber = useLoginDialogStore((store) => store.bindPhoneNumber)
  const continueLogin = useLoginDialogStore((store) => store.continueLogin)
  const onlyBindPhoneSuccess = useLoginDialogStore((store) => store.onlyBindPhoneSuccess)

  /** Who has the latest code. Only the platform knows which number a code binds. */
  const recipient = useRef<PhoneNumber>(undefined)

  useEffect(() => {
    if (!isOnlyBindPhone) signInDots.Point_200500J0101A_Expose_dot()
  }, [isOnlyBindPhone])

  // After a code went to one number, a failed request for a second leaves no recipient, so neither
  // can be bound until a code is sent again. A failed repeat for the same number keeps it, as its
  // earlier code may still hold.
  const sendCode = async (phone: PhoneNumber) => {
    // A request that seems to have failed may have replaced the code all the same.
    if (!isEqual(recipient.current, phone)) recipient.current = undefined
    const result = await sendBindPhoneCaptcha(phone.phoneNum, phone.areaCode)
    if (result.isOk) recipient.current = phone
    return result
  }

  const bind = async (phone: PhoneNumber, captcha: string) => {
    // bindPhoneNumber gets only the code, so this is where a number changed after sending is
    // caught. LoginErrorTip has no case of its own for error 1 and shows the text in data.
    if (!isEqual(recipient.current, phone)) return { error: 1, data: '请先获取验证码' }
    const { isOk, msg } = await bindPhoneNumber(captcha)
    // The result is "1" for success, or "2#" and the message, with 未知 when that is empty.
    sendClickDot({ _lt_click_id: '3', _click_results: isOk ? '1' : `2#${msg || '未知'}` })
    if (!isOk) return { error: 1, data: msg || '绑定失败，请稍后再试' }
    if (isOnlyBindPhone) onlyBindPhoneSuccess()
    else continueLogin()
    return undefined
  }

  // Offered only while signing in; in the other case the same button closes the window.
  const skip = () => {
    sendClickDot({ _lt_click_id: '1' })
    continueLogin()
  }

  return (
    <section className={styles.panel}>
      <h1 className={styles.heading}>绑定手机号</h1>
      <p className={styles.reason}>为确保您的账号安全，请立即绑定手机号</p>
      <PhoneCodeForm
        task="绑定"
        isBusy={isBinding}
        onSubmit={({ phoneCaptcha, ...phone }) => bind(phone, phoneCaptcha)}
        onSendClick={() => sendClickDot({ _lt_click_id: '2' })}
        onSend={sendCode}
        leave={
          <TextButton onClick={isOnlyBindPhone ? () => api.closeWindow() : skip}>
            {isOnlyBindPhone ? '取消绑定' : '跳过，立即登录'}
          </TextButton>
        }
      />
    </section>
  )
}
