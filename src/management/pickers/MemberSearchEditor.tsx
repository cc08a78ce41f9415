import type { RefObject } from 'react'
import { useFieldText } from '../../components/useFieldText'
import { useDebounceFn } from '../../timing/useDebounceFn'

/** Milliseconds without a change before the text is looked for. */
const REST = 300

interface MemberSearchEditorProps {
  ref: RefObject<HTMLInputElement | null>
  placeholder: string
  onSearch: (text: string) => void
  /** Backspace before the first character. */
  onBackspace: () => void
}

/** The line to type into, behind what is chosen. */
export function MemberSearchEditor(props: MemberSearchEditorProps) {
  const { ref, placeholder, onSearch, onBackspace } = props
  const searchSoon = useDebounceFn((text: string) => onSearch(text.trim()), REST)
  const field = useFieldText({ keep: (typed) => typed, onChange: searchSoon })
  return (
    <input
      {...field}
      ref={ref}
      aria-label={placeholder}
      placeholder={placeholder}
      // biome-ignore lint/a11y/noAutofocus: few pages of candidates hold who is looked for
      autoFocus
      onKeyDown={({ key, currentTarget, nativeEvent }) => {
        const { selectionStart, selectionEnd } = currentTarget
        const isAtStart = selectionStart === 0 && selectionEnd === 0
        if (key === 'Backspace' && isAtStart && !nativeEvent.isComposing) onBackspace()
      }}
      onPaste={(event) => {
        event.preventDefault()
        const { files } = event.clipboardData
        const text = event.clipboardData
          .getData('text/plain')
          .replace(/\s*\n\s*/g, ' ')
          .trim()
        // As if it was typed, so that it can be undone.
        if (files.length === 0 && text) document.execCommand('insertText', false, text)
      }}
    />
  )
}
