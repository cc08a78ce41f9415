import type { InputBaseComponentProps } from '@mui/material/InputBase'
import type { KeyboardEvent } from 'react'
import { flushSync } from 'react-dom'
import { IMaskInput } from 'react-imask'
import { blankOf, UNITS } from './date-text'

interface MaskedFieldProps extends InputBaseComponentProps {
  format?: string
  onText?: (text: string) => void
}

/** Each digit keeps its place, whatever is typed or erased before it. */
export function MaskedField({ ref, format = '', onText, ...input }: MaskedFieldProps) {
  function erase(event: KeyboardEvent<HTMLInputElement>) {
    const isBack = event.key === 'Backspace'
    if (!isBack && event.key !== 'Delete') return
    event.preventDefault()
    const field = event.currentTarget
    let [start, end] = [field.selectionStart ?? 0, field.selectionEnd ?? 0]
    if (start === end && isBack) start = Math.max(0, start - 1)
    else if (start === end) end++
    const { value } = field
    flushSync(() =>
      onText?.(value.slice(0, start) + blankOf(format).slice(start, end) + value.slice(end)),
    )
    const caret = isBack ? start : end
    field.setSelectionRange(caret, caret)
  }
  return (
    <IMaskInput
      {...input}
      mask={format}
      blocks={BLOCKS}
      lazy={false}
      overwrite
      inputRef={ref}
      onAccept={onText}
      onKeyDown={erase}
    />
  )
}

const BLOCKS = Object.fromEntries(
  Object.entries(UNITS).map(([unit, max]) => [
    unit,
    {
      mask: '#'.repeat(unit.length),
      definitions: { '#': /[\d_]/ },
      // With a first digit that is too high none can follow.
      validate: (text: string) => unit === 'YYYY' || !(Number(text[0]) * 10 > max),
    },
  ]),
)
