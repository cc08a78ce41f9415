import type { ComponentProps, ReactNode } from 'react'
import { useFieldText } from '../../../components/useFieldText'
import styles from './TextInput.module.css'

export interface TextInputProps
  extends Omit<ComponentProps<'input'>, 'value' | 'onChange' | 'prefix'> {
  value: string
  onChange: (kept: string, typed: string) => void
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
          const { isComposing } = event.nativeEvent as InputEvent
          if (!isComposing) keepCaret(event.target, text.value, keep)
        }}
      />
      {suffix}
    </div>
  )
}

/** A text that changes while it is typed would send the caret to its end. */
function keepCaret(input: HTMLInputElement, before: string, keep: (typed: string) => string) {
  const { value: typed, selectionStart } = input
  const kept = keep(typed)
  if (kept === typed) return
  const typedCaret = selectionStart ?? typed.length
  // Then the caret goes back to where it was.
  const isRefused = kept === before && typed.length > before.length
  const caret = isRefused
    ? kept.length - (typed.length - typedCaret)
    : keep(typed.slice(0, typedCaret)).length
  input.value = kept
  input.setSelectionRange(caret, caret)
}
