import type { ComponentProps, ReactNode } from 'react'
import { useFieldText } from '../../../../components/useFieldText'
import styles from './TextInput.module.css'

export interface TextInputProps
  extends Omit<ComponentProps<'input'>, 'value' | 'onChange' | 'prefix'> {
  value: string
  onChange: (text: string) => void
  /** What is kept of a text that was typed, and of its part before the caret. */
  keep?: (typed: string) => string
  hasError?: boolean
  prefix?: ReactNode
  suffix?: ReactNode
}

const unchanged = (text: string) => text

export function TextInput({
  value,
  onChange,
  keep = unchanged,
  hasError = false,
  prefix,
  suffix,
  ...input
}: TextInputProps) {
  const text = useFieldText({ value, keep, onChange })
  return (
    <div className={styles.box} data-error={hasError}>
      {prefix}
      <input
        aria-label={input.placeholder}
        aria-invalid={hasError}
        spellCheck={false}
        {...input}
        {...text}
        className={styles.input}
        onChange={(event) => {
          text.onChange(event)
          if (!(event.nativeEvent as InputEvent).isComposing) keepCaret(event.target, keep)
        }}
      />
      {suffix}
    </div>
  )
}

/** A text that changes while it is typed would send the caret to its end. */
function keepCaret(input: HTMLInputElement, keep: (typed: string) => string) {
  const kept = keep(input.value)
  if (kept === input.value) return
  const caret = keep(input.value.slice(0, input.selectionStart ?? undefined)).length
  input.value = kept
  input.setSelectionRange(caret, caret)
}
