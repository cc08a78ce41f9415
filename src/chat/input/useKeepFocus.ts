import { type RefObject, useEffect, useEffectEvent, useLayoutEffect, useRef } from 'react'
import { isVoiceType } from '#common/channel-kinds'
import type { EditorHandle } from '../editor/Editor'
import { typeOfRoom } from './input-dots'
import type { Room } from './send-message'

/** A dialog that has opened holds the focus itself, and none of its controls does. */
const ABOVE_THE_PAGE = '.MuiModal-root, [role="dialog"], [role="menu"]'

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
}
