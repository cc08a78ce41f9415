import type { CSSProperties, ReactNode } from 'react'
import styles from '../ChannelNameInput/ChannelNameInput.module.css'
import { type RuledText, useRuledText } from '../useRuledText'

interface ChannelInputProps extends Omit<RuledText, 'maxLength'> {
  placeholder?: string
  prefix?: ReactNode
  suffix?: ReactNode
  maxLimit?: number
  onFocus?: () => void
  disabled?: boolean
  className?: string
  inputStyle?: CSSProperties
}

/** A line of text that can't pass its limit. */
export function ChannelInput({
  placeholder = '请输入',
  prefix,
  suffix,
  maxLimit = 0,
  onFocus,
  disabled,
  className = '',
  inputStyle,
  ...rule
}: ChannelInputProps) {
  const { field, length } = useRuledText({ ...rule, maxLength: maxLimit })
  return (
    <label className={`${styles.field} ${className}`}>
      {prefix}
      <input
        {...{ ...field, placeholder, onFocus, disabled }}
        aria-label={placeholder}
        style={inputStyle}
      />
      {maxLimit > 0 && (
        <span className={styles.counter}>
          {length}/{maxLimit}
        </span>
      )}
      {suffix}
    </label>
  )
}
