import { type MouseEvent, useRef, useState } from 'react'
import { Spinner } from '../../../components/Spinner/Spinner'
import { useLockFn } from '../../../timing/useLockFn'
import { useCodeWait } from '../../useCodeWait'
import { TextButton } from '../TextButton'
import styles from './CaptchaCodeInput.module.css'
import { digitsOnly } from './phone-number'
import { TextInput, type TextInputProps } from './TextInput'

interface CaptchaCodeInputProps extends Pick<TextInputProps, 'name' | 'value' | 'onChange'> {
  hasError: boolean
  /** The number that a code would go to. Another one needn't wait for its first code. */
  recipient: string
  /** Has a code sent, and completes with whether it was. */
  onSend: () => Promise<boolean>
}

const LENGTH = 6

/** The code that comes by SMS, with the button that asks for one. */
export function CaptchaCodeInput({ recipient, onSend, ...input }: CaptchaCodeInputProps) {
  const [secondsLeft, beginWait] = useCodeWait(recipient)
  const [isSending, setIsSending] = useState(false)
  const box = useRef<HTMLInputElement>(null)

  const send = useLockFn(async ({ currentTarget: button }: MouseEvent<HTMLButtonElement>) => {
    setIsSending(true)
    const isSent = await onSend().finally(() => setIsSending(false))
    if (isSent) beginWait()
    // Unless the user went on elsewhere. A captcha leaves the focus with nobody.
    const hasStayed = [button, document.body].includes(document.activeElement as HTMLElement)
    if (hasStayed) (isSent ? box.current : button)?.focus()
  })

  return (
    <TextInput
      {...input}
      ref={box}
      inputMode="numeric"
      autoComplete="one-time-code"
      placeholder="请输入验证码"
      keep={(typed) => digitsOnly(typed).slice(0, LENGTH)}
      suffix={
        <TextButton className={styles.send} disabled={secondsLeft > 0} onClick={send}>
          {isSending ? <Spinner /> : secondsLeft > 0 ? `${secondsLeft}s后重新获取` : '获取验证码'}
        </TextButton>
      }
    />
  )
}

/** What is wrong with the code, if anything. */
export function checkCode(code: string): string {
  if (!code) return '请输入验证码'
  return code.length === LENGTH ? '' : '请输入6位验证码'
}
