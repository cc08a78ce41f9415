import OutlinedInput from '@mui/material/OutlinedInput'
import type { ReactNode } from 'react'
import { Look } from '../../look/Look'
import { useFieldText } from '../useFieldText'
import styles from './LimitInput.module.css'

interface LimitInputProps {
  /** Replaces the text whenever it changes. */
  value?: string | number
  maxlength?: number
  onChange?: (text: string) => void
  placeholder?: string
  /** Marks the placeholder while the field is empty. */
  required?: boolean
  showWordLimit?: boolean
  suffix?: ReactNode
  size?: 'default' | 'small'
  disabled?: boolean
  autoFocus?: boolean
  /** Lengths are counted by `customCalcFn` and not in characters. */
  customCalcStrLength?: boolean
  customCalcFn?: (text: string) => number
  /** How many characters of the text fit the limit. */
  customCalcRealLengthFn?: (text: string, limit: number) => number
  /** The counter shows both lengths times this. */
  customScaleNum?: number
}

/** A line of text without spaces around it, of limited length. */
export function LimitInput({
  value,
  maxlength,
  onChange = () => {},
  required = false,
  showWordLimit = false,
  suffix,
  size = 'default',
  customCalcStrLength = false,
  customCalcFn,
  customCalcRealLengthFn,
  customScaleNum = 1,
  ...field
}: LimitInputProps) {
  const calcLength = customCalcStrLength ? customCalcFn : undefined
  const lengthOf = calcLength ?? ((text: string) => text.length)
  const text = useFieldText({
    value,
    keep(typed) {
      const trimmed = typed.trim()
      if (maxlength === undefined || lengthOf(trimmed) <= maxlength) return trimmed
      const kept = calcLength && customCalcRealLengthFn?.(trimmed, maxlength)
      return trimmed.slice(0, kept ?? maxlength)
    },
    onChange,
  })
  const scale = customScaleNum || 1
  return (
    <Look>
      <OutlinedInput
        {...field}
        fullWidth
        size={size === 'small' ? 'small' : 'medium'}
        required={required}
        className={required && !text.value ? styles.missing : undefined}
        slotProps={{ input: { ...text, maxLength: calcLength ? undefined : maxlength } }}
        endAdornment={
          <>
            {showWordLimit && (
              <span className={styles.counter}>
                {Math.floor(scale * lengthOf(text.value))}/{scale * (maxlength ?? 0)}
              </span>
            )}
            {suffix}
          </>
        }
      />
    </Look>
  )
}
