import { notify } from '../../components/ToastHost/notify'
import { CaptchaFailure, checkGeetestStatus, sendNewPhoneCaptcha } from '../../signin/bind-phone'
import { useCodeWait } from '../../signin/useCodeWait'
import { TextButton } from '../../signin/window/TextButton'
import { thisShowing } from '../../subwindow/showing'
import { useLockFn } from '../../timing/useLockFn'
import styles from './create-channel.module.css'

interface SendValidateCodeProps {
  phone: string
  onSent: (phone: string) => void
}

/** Has a code sent to the number, once a person has shown that he is one. */
export function SendValidateCode({ phone, onSent }: SendValidateCodeProps) {
  const [secondsLeft, beginWait] = useCodeWait(phone)

  const send = useLockFn(async () => {
    if (!/^1[3-9]\d{9}$/.test(phone)) {
      notify('info', '请填写正确的手机号')
      return
    }
    const showing = thisShowing()
    const [isOk, message] = await requestCode(phone)
    if (showing.aborted) return
    if (message) notify(isOk ? 'success' : 'error', message)
    if (!isOk) return
    onSent(phone)
    beginWait()
  })
  return (
    <TextButton className={styles.code} disabled={secondsLeft > 0} onClick={send}>
      {secondsLeft > 0 ? `${secondsLeft}秒后重新获取` : '获取验证码'}
    </TextButton>
  )
}

async function requestCode(phoneNumber: string): Promise<[isOk: boolean, message: string]> {
  try {
    const geeTestResult = await checkGeetestStatus()
    const [isOk, message] = await sendNewPhoneCaptcha({ phoneNumber, geeTestResult })
    return [isOk, isOk ? '验证码已发送' : message]
  } catch (error) {
    const reason = error instanceof CaptchaFailure ? error.message : ''
    return [false, reason === 'closed' ? '' : reason || '发送验证码失败']
  }
}
