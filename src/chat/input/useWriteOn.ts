import { type RefObject, useEffect } from 'react'
import type { EditorHandle } from '../editor/Editor'

/** Rows of lists, by their main part, and sliders: only a press that gives them the focus moves them. */
const CAN_BE_MOVED = 'button[data-main], input[type="range"]'

/**
 * Whoever presses a button or a link in the middle of a sentence, or opens a menu, goes on with it. The
 * button would keep his letters, and take each space for another press: his microphone might open again.
 */
export function useWriteOn(editor: RefObject<EditorHandle | null>) {
  useEffect(() => {
    let comesBack = false
    const press = (event: MouseEvent) => {
      const { target, button } = event
      if (!(target instanceof Element)) return
      const isWriting = editor.current?.hasFocus() ?? false
      if (button === 0 && target.closest(CAN_BE_MOVED)) {
        comesBack = isWriting
        return
      }
      const opensMenu = button === 2 && !target.matches(':read-write')
      if (!opensMenu && !target.closest('button, a')) return
      const active = document.activeElement
      // A menu gives back what it has taken.
      const isFree = active === document.body || active?.closest('[role="menu"]')
      if (isWriting || isFree) event.preventDefault()
    }
    const release = ({ target }: Event) => {
      // In another room the next words belong there.
      const isLeaving = target instanceof Element && target.closest('[aria-current="false"]')
      if (comesBack && !isLeaving) editor.current?.focus()
      comesBack = false
    }
    const ended = new AbortController()
    const options = { capture: true, signal: ended.signal }
    addEventListener('mousedown', press, options)
    addEventListener('pointerup', release, options)
    addEventListener('dragend', release, options)
    return () => ended.abort()
  }, [editor])
}
