import OutlinedInput from '@mui/material/OutlinedInput'
import { useEffect, useRef, useState } from 'react'
import { Look } from '../../look/Look'
import { Icon } from '../Icon/Icon'
import { IconButton } from '../IconButton/IconButton'
import { mergeDefaultProps } from '../merge-default-props'
import { useFieldText } from '../useFieldText'
import styles from './ChannelPasswordInput.module.css'

interface ChannelPasswordInputProps {
  /** Replaces the text whenever it changes. */
  defaultValue?: string
  placeholder?: string
  onChange?: (text: string) => void
  /** How long nothing may be typed before `onChange` is called, in ms. */
  debounce?: number
  disabled?: boolean
  autoFocus?: boolean
  className?: string
  /** Starts readable. */
  isVisible?: boolean
}

const DEFAULTS = {
  defaultValue: '',
  placeholder: '请输入',
  onChange: () => {},
  debounce: 0,
  isVisible: false,
} satisfies ChannelPasswordInputProps

const LENGTH = 6

/**
 * The password of a sub-channel. It is no password of the user's, so the field keeps password
 * managers away by being one for text.
 */
export function ChannelPasswordInput(props: ChannelPasswordInputProps) {
  const { defaultValue, onChange, debounce, isVisible, ...field } = mergeDefaultProps(
    props,
    DEFAULTS,
  )
  const [isReadable, setIsReadable] = useState(isVisible)
  const report = useDelayed(onChange, debounce)
  const text = useFieldText({
    value: defaultValue,
    keep: (typed) => [...typed].slice(0, LENGTH).join(''),
    onChange: report,
  })
  return (
    <Look>
      <OutlinedInput
        {...field}
        fullWidth
        slotProps={{
          input: {
            ...text,
            autoComplete: 'off',
            spellCheck: false,
            className: isReadable ? undefined : styles.hidden,
          },
        }}
        endAdornment={
          <IconButton
            label={isReadable ? '隐藏密码' : '显示密码'}
            className={styles.eye}
            disabled={field.disabled}
            onClick={() => setIsReadable(!isReadable)}
          >
            <Icon type={isReadable ? 'password-visible' : 'password-invisible'} size={16} />
          </IconButton>
        }
      />
    </Look>
  )
}

function useDelayed(report: (text: string) => void, delay: number) {
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined)
  useEffect(() => () => clearTimeout(timer.current), [])
  return (text: string) => {
    clearTimeout(timer.current)
    if (delay > 0) timer.current = setTimeout(report, delay, text)
    else report(text)
  }
}
