import { type ChangeEvent, type CompositionEvent, useRef, useState } from 'react'
import {
  getEmojiCount,
  getUnicodeLength,
  isEditAtEnd,
  setTriggerValue,
} from '../text/character-rule'

export interface RuledText {
  /** Replaces the text whenever it changes. */
  value?: string
  onChange?: (text: string) => void
  /** 0 for no limit. */
  maxLength?: number
  /** A letter counts one half. */
  useChannelComputeRule?: boolean
  filterWhiteSpace?: boolean
  filterEmoji?: boolean
}

type Field = HTMLInputElement | HTMLTextAreaElement

/** The text of a field that keeps to the rule for texts of channels, and its length by that rule. */
export function useRuledText(rule: RuledText) {
  const { value = '', maxLength = 0, useChannelComputeRule = false } = rule
  const [text, setText] = useState(value)
  const [lastValue, setLastValue] = useState(value)
  if (value !== lastValue) {
    setLastValue(value)
    setText(value)
  }
  /** What stood there before an input method began, which may pass the limit meanwhile. */
  const composed = useRef<{ text: string; caret: number | null }>(undefined)

  const take = (typed: string, previous: string, isAtEnd: boolean) => {
    const filtered = rule.filterWhiteSpace ? typed.replace(/\s/g, '') : typed
    const allowed = rule.filterEmoji && getEmojiCount(filtered) > 0 ? previous : filtered
    const kept =
      maxLength > 0
        ? setTriggerValue(isAtEnd, previous, allowed, maxLength, useChannelComputeRule)
        : allowed
    setText(kept)
    rule.onChange?.(kept)
  }

  const field = {
    value: text,
    onChange({ target }: ChangeEvent<Field>) {
      if (composed.current) setText(target.value)
      else take(target.value, text, isEditAtEnd(target.selectionEnd, target.value, maxLength))
    },
    onCompositionStart({ currentTarget }: CompositionEvent<Field>) {
      composed.current = { text: currentTarget.value, caret: currentTarget.selectionEnd }
    },
    onCompositionEnd({ currentTarget }: CompositionEvent<Field>) {
      const before = composed.current ?? { text, caret: null }
      composed.current = undefined
      take(currentTarget.value, before.text, isEditAtEnd(before.caret, before.text, maxLength))
    },
  }
  return { field, length: Math.ceil(getUnicodeLength(text, useChannelComputeRule)) }
}
