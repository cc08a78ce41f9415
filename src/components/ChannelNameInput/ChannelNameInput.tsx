import { type ReactNode, useEffect, useRef, useState } from 'react'
import { useDebounceFn } from '../../timing/useDebounceFn'
import styles from './ChannelNameInput.module.css'
import { useMeasured } from './useMeasured'

interface ChannelNameInputProps {
  /** Replaces the text whenever it changes. */
  defaultValue?: string
  onChange?: (text: string) => void
  /** Milliseconds without a change before one is reported; each is at once without it. */
  debounce?: number
  placeholder?: string
  prefix?: ReactNode
  suffix?: ReactNode
  className?: string
  /** 0 for no limit. The text may pass it: the counter says so. */
  maxLimit?: number
  /** The counter shows both lengths times this. */
  customScaleNum?: number
  /** The server's measure of a text, in place of its characters. */
  measure?: (text: string) => Promise<number>
  onOverflow?: (isTooLong: boolean) => void
  onBlur?: () => void
  disabled?: boolean
  autoFocus?: boolean
}

/** A name without blanks before it, which may be measured by the server. */
export function ChannelNameInput(props: ChannelNameInputProps) {
  const { defaultValue = '', onChange = () => {}, debounce = 0, className = '' } = props
  const { maxLimit = 0, customScaleNum = 1, measure, onOverflow } = props
  const [text, setText] = useState(defaultValue)
  const [lastValue, setLastValue] = useState(defaultValue)
  const isComposing = useRef(false)
  if (defaultValue !== lastValue) {
    setLastValue(defaultValue)
    setText(defaultValue)
  }
  const reportSoon = useDebounceFn(onChange, debounce)
  const measured = useMeasured(text, measure)

  const scale = customScaleNum || 1
  const length = Math.ceil(measured * scale)
  const isTooLong = maxLimit > 0 && length > Math.ceil(maxLimit * scale)
  useEffect(() => onOverflow?.(isTooLong), [isTooLong, onOverflow])

  const take = (typed: string) => {
    const kept = isComposing.current ? typed : typed.trimStart()
    setText(kept)
    if (!isComposing.current) (debounce > 0 ? reportSoon : onChange)(kept)
  }
  return (
    <label className={`${styles.field} ${className}`} data-full={isTooLong}>
      {props.prefix}
      <input
        value={text}
        placeholder={props.placeholder ?? '请输入'}
        disabled={props.disabled}
        onBlur={props.onBlur}
        // biome-ignore lint/a11y/noAutofocus: its place was opened to type into it
        autoFocus={props.autoFocus}
        onChange={({ target }) => take(target.value)}
        onCompositionStart={() => {
          isComposing.current = true
        }}
        onCompositionEnd={({ currentTarget }) => {
          isComposing.current = false
          take(currentTarget.value)
        }}
      />
      {maxLimit > 0 && (
        <span className={styles.counter}>
          {length}/{Math.floor(maxLimit * scale)}
        </span>
      )}
      {props.suffix}
    </label>
  )
}
