import { type ChangeEvent, type CompositionEvent, useRef, useState } from 'react'
import {
  getEmojiCount,
  getUnicodeLength,
  isEditAtEnd,
  setTriggerValue,
} from '../../text/character-rule'
import styles from './ChannelTextArea.module.css'

interface ChannelTextAreaProps {
  value?: string
  onChange?: (text: string) => void
  placeholder?: string
  /** Names the field for assistive tools, where the placeholder doesn't. */
  label?: string
  maxLen?: number
  showCount?: boolean
  /** A letter counts one half. */
  useChannelComputeRule?: boolean
  /** Grows with its text. */
  autoSize?: boolean
  filterWhiteSpace?: boolean
  filterEmoji?: boolean
  autoFocus?: boolean
}

interface Edit {
  text: string
  caret: number | null
}

const read = ({ value, selectionEnd }: HTMLTextAreaElement): Edit => ({
  text: value,
  caret: selectionEnd,
})

/** Several lines of text of limited length. */
export function ChannelTextArea(props: ChannelTextAreaProps) {
  const {
    value = '',
    onChange,
    maxLen = 0,
    useChannelComputeRule = false,
    autoSize = false,
  } = props
  const [text, setText] = useState(value)
  const [lastValue, setLastValue] = useState(value)
  if (value !== lastValue) {
    setLastValue(value)
    setText(value)
  }
  /** What stood there before an input method began, which may pass the limit meanwhile. */
  const composed = useRef<Edit>(undefined)

  const take = (typed: string, previous: string, isAtEnd: boolean) => {
    const filtered = props.filterWhiteSpace ? typed.replace(/\s/g, '') : typed
    const allowed = props.filterEmoji && getEmojiCount(filtered) > 0 ? previous : filtered
    const kept =
      maxLen > 0
        ? setTriggerValue(isAtEnd, previous, allowed, maxLen, useChannelComputeRule)
        : allowed
    setText(kept)
    onChange?.(kept)
  }

  return (
    <div className={styles.frame}>
      <textarea
        value={text}
        placeholder={props.placeholder}
        aria-label={props.label}
        className={styles.field}
        data-grows={autoSize}
        rows={autoSize ? 1 : 3}
        // biome-ignore lint/a11y/noAutofocus: it is what its dialog was opened for
        autoFocus={props.autoFocus}
        onChange={({ target }: ChangeEvent<HTMLTextAreaElement>) => {
          const { text: typed, caret } = read(target)
          if (composed.current) setText(typed)
          else take(typed, text, isEditAtEnd(caret, typed, maxLen))
        }}
        onCompositionStart={({ currentTarget }) => {
          composed.current = read(currentTarget)
        }}
        onCompositionEnd={({ currentTarget }: CompositionEvent<HTMLTextAreaElement>) => {
          const before = composed.current ?? { text, caret: null }
          composed.current = undefined
          take(currentTarget.value, before.text, isEditAtEnd(before.caret, before.text, maxLen))
        }}
      />
      {props.showCount && maxLen > 0 && (
        <span className={styles.counter}>
          {Math.ceil(getUnicodeLength(text, useChannelComputeRule))}/{maxLen}
        </span>
      )}
    </div>
  )
}
