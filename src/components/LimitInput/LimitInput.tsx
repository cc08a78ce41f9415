import OutlinedInput from '@mui/material/OutlinedInput'
import type { ReactNode } from 'react'
import { Look } from '../../look/Look'
import { useFieldText } from '../useFieldText'
import styles from './LimitInput.module.css'
import { keepWithin, type LengthLimit, lengthOf } from './length-limit'

interface LimitInputProps extends LengthLimit {
  /** Replaces the text whenever it changes. */
  value?: string | number
  onChange?: (text: string) => void
  onBlur?: () => void
  placeholder?: string
  /** Names the field for assistive tools, where the placeholder doesn't. */
  label?: string
  /** Marks the placeholder while the field is empty. */
  required?: boolean
  showWordLimit?: boolean
  /** The counter shows both lengths times this. */
  customScaleNum?: number
  suffix?: ReactNode
  size?: 'default' | 'small'
  disabled?: boolean
  autoFocus?: boolean
}

/** A line of text of limited length. Spaces around it may be typed, but aren't reported. */
export function LimitInput({
  value,
  maxlength,
  customCalcStrLength,
  customCalcFn,
  customCalcRealLengthFn,
  onChange = () => {},
  required = false,
  showWordLimit = false,
  customScaleNum = 1,
  suffix,
  size = 'default',
  label,
  ...field
}: LimitInputProps) {
  const limit = { maxlength, customCalcStrLength, customCalcFn, customCalcRealLengthFn }
  const text = useFieldText({
    value,
    keep: (typed) => keepWithin(limit, typed),
    meaningOf: (kept) => kept.trim(),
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
        slotProps={{
          input: {
            ...text,
            'aria-label': label,
            maxLength: customCalcStrLength ? undefined : maxlength,
          },
        }}
        endAdornment={
          <>
            {showWordLimit && (
              <span className={styles.counter}>
                {Math.floor(scale * lengthOf(text.value.trim(), limit))}/{scale * (maxlength ?? 0)}
              </span>
            )}
            {suffix}
          </>
        }
      />
    </Look>
  )
}
