import { type RefObject, useEffect, useEffectEvent, useLayoutEffect, useRef } from 'react'
import { isVoiceType } from '#common/channel-kinds'
import type { EditorHandle } from '../editor/Editor'
import { typeOfRoom } from './input-dots'
import type { Room } from './send-message'

/** A dialog that has opened holds the focus itself, and none of its controls does. */
const ABOVE_THE_PAGE = '.MuiModal-root, [role="dialog"], [role="menu"]'

/** Rows of lists, by their main part, and sliders: only a press that gives them the focus moves them. */
const CAN_BE_MOVED = 'button[data-main], input[type="range"]'

/**
 * What the pointer has given the focus. The next key makes it look as if the keyboard had, also the
 * one that is held to talk.
 */
let clicked: EventTarget | null = null
addEventListener('focusin', ({ target }) => {
  clicked = target instanceof Element && !target.matches(':focus-visible') ? target : null
})

/**
 * Whether the user's last letter has reached no field. Whoever writes before the editor is there would
 * send a sentence without its beginning.
 */
let isTooEarly = false
addEventListener('pointerdown', () => {
  isTooEarly = false
})
addEventListener('keydown', ({ key, target }) => {
  if (/^\S$/.test(key)) isTooEarly = !(target as Element).matches(':read-write')
})

function keepsFocus(element: Element): boolean {
  if (element.closest(ABOVE_THE_PAGE)) return true
  return element !== clicked && element.matches(':focus-visible')
}

/** Whoever was writing when the bar closed goes on without a click when it opens again. */
export function useKeepFocus(
  isEditable: boolean,
  editor: RefObject<EditorHandle | null>,
  room: Room,
) {
  const wasWriting = useRef(false)
  useLayoutEffect(() => {
    if (!isEditable) {
      // The browser takes the focus away only with the next frame.
      wasWriting.current = editor.current?.hasFocus() ?? false
    } else if (wasWriting.current && !isTooEarly && document.activeElement === document.body) {
      editor.current?.focus()
    }
  }, [isEditable, editor])

  // Whoever has opened the room with the pointer writes at once. Fields, dialogs and menus keep the
  // focus, and so does what the keyboard has reached. Who has come to talk may hold a letter for it.
  const writeAtOnce = useEffectEvent(() => {
    if (!isEditable || isTooEarly || isVoiceType(Number(typeOfRoom(room)))) return
    if (!document.activeElement || !keepsFocus(document.activeElement)) editor.current?.focus()
  })
  useEffect(() => writeAtOnce(), [])

  // Whoever presses a button or a link in the middle of a sentence, or opens a menu, goes on. The button
  // would keep his letters, and take each space for another press: his microphone might open again.
  useEffect(() => {
    let comesBack = false
    const press = (event: MouseEvent) => {
      const { target } = event
      if (!(target instanceof Element)) return
      const isWriting = editor.current?.hasFocus() ?? false
      const opensMenu = event.button === 2 && !target.matches(':read-write')
      const isMovable = event.button === 0 && target.closest(CAN_BE_MOVED) !== null
      comesBack = isMovable && isWriting
      if (isMovable || !(opensMenu || target.closest('button, a'))) return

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
