import { type ChangeEvent, type CompositionEvent, useState } from 'react'

interface FieldText {
  /** Replaces the text whenever it changes, unless it only says what the text already does. */
  value?: string | number
  /** What is kept of a text that was typed. */
  keep: (typed: string) => string
  /** What of that is reported, and comes back as the value. */
  meaningOf?: (kept: string) => string
  onChange: (kept: string, typed: string) => void
}

const unchanged = (text: string) => text

type Field = HTMLInputElement | HTMLTextAreaElement

/**
 * The text of a field. An input method's unfinished text is neither shortened nor reported, or it
 * could not be finished. Its last change comes before its end, so the end reports it.
 */
export function useFieldText({ value, keep, meaningOf = unchanged, onChange }: FieldText) {
  const [text, setText] = useState(() => String(value ?? ''))
  const [lastValue, setLastValue] = useState(value)
  if (value !== lastValue) {
    setLastValue(value)
    if (value !== undefined && String(value) !== meaningOf(text)) setText(String(value))
  }

  const take = (typed: string) => {
    const kept = keep(typed)
    setText(kept)
    onChange(meaningOf(kept), typed)
  }
  return {
    value: text,
    onChange: ({ target, nativeEvent }: ChangeEvent<Field>) => {
      const isUnfinished = nativeEvent instanceof InputEvent && nativeEvent.isComposing
      if (isUnfinished) setText(target.value)
      else take(target.value)
    },
    onCompositionEnd: ({ currentTarget }: CompositionEvent<Field>) => take(currentTarget.value),
  }
}
