import { type RuledText, useRuledText } from '../useRuledText'
import styles from './ChannelTextArea.module.css'

interface ChannelTextAreaProps extends Omit<RuledText, 'maxLength'> {
  onBlur?: () => void
  placeholder?: string
  /** Names the field for assistive tools, where the placeholder doesn't. */
  label?: string
  maxLen?: number
  showCount?: boolean
  /** Grows with its text, from three lines or, where it is small, from one. */
  autoSize?: boolean
  isSmall?: boolean
  autoFocus?: boolean
}

/** Several lines of text of limited length. */
export function ChannelTextArea({
  placeholder,
  label,
  maxLen = 0,
  showCount,
  autoSize = false,
  isSmall = false,
  autoFocus,
  onBlur,
  ...rule
}: ChannelTextAreaProps) {
  const { field, length } = useRuledText({ ...rule, maxLength: maxLen })
  return (
    <label className={styles.frame}>
      <textarea
        {...field}
        onBlur={onBlur}
        placeholder={placeholder}
        aria-label={label ?? placeholder}
        className={styles.field}
        data-grows={autoSize}
        data-small={isSmall}
        rows={autoSize ? 1 : 3}
        // biome-ignore lint/a11y/noAutofocus: it is what its dialog was opened for
        autoFocus={autoFocus}
      />
      {showCount && maxLen > 0 && (
        <span className={styles.counter}>
          {length}/{maxLen}
        </span>
      )}
    </label>
  )
}
