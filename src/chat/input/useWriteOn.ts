import { type RefObject, useEffect } from 'react'
import type { EditorHandle } from '../editor/Editor'

const CONTROLS = 'button, a, input[type="range"]'
const MENU = '[role="menu"]'
const LEFT_BUTTON = 0
const RIGHT_BUTTON = 2

/** From a name or a link on. A double click selects no more than the name itself. */
function hasSelectedText(): boolean {
  const { anchorNode, focusNode } = getSelection() ?? {}
  // Before an emoji or a mention it begins in the editor itself.
  const place = anchorNode instanceof Element ? anchorNode : anchorNode?.parentElement
  return anchorNode !== focusNode && !place?.matches(':read-write')
}

/**
 * A control has the focus for no longer than the pointer presses it: whoever writes goes on with his
 * sentence. It would keep his letters, and take each space for another press: his microphone might open
 * again. Menus give the focus back themselves.
 */
export function useWriteOn(editor: RefObject<EditorHandle | null>) {
  useEffect(() => {
    let wasWriting = false
    let wasFree = false
    let pressed: HTMLElement | null = null
    const press = (event: MouseEvent) => {
      const { target, button } = event
      if (!(target instanceof Element)) return
      const control = target.closest<HTMLElement>(CONTROLS)
      const active = document.activeElement
      if (!active?.closest(MENU)) {
        wasWriting = editor.current?.hasFocus() ?? false
        wasFree = active === document.body
      }
      pressed = (wasWriting || wasFree) && !target.closest(MENU) ? control : null
      // A menu that opens is to find the focus where it was.
      const opensMenu = button === RIGHT_BUTTON && !target.matches(':read-write')
      if (opensMenu || (control && button !== LEFT_BUTTON)) event.preventDefault()
    }
    const release = ({ type }: Event) => {
      if (!pressed || pressed !== document.activeElement) return
      // In another room the next words belong there.
      if (type === 'mouseup' && pressed.matches('[aria-current="false"]')) return
      // The editor would take the selection with the focus.
      if (wasWriting && !hasSelectedText()) editor.current?.focus()
      else if (!pressed.matches('input')) pressed.blur()
    }
    const ended = new AbortController()
    const options = { capture: true, signal: ended.signal }
    addEventListener('mousedown', press, options)
    addEventListener('mouseup', release, options)
    addEventListener('dragend', release, options)
    return () => ended.abort()
  }, [editor])
}
