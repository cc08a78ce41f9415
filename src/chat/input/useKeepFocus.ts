import { type RefObject, useEffect, useEffectEvent, useLayoutEffect, useRef } from 'react'
import { isVoiceType } from '#common/channel-kinds'
import type { EditorHandle } from '../editor/Editor'
import { typeOfRoom } from './input-dots'
import type { Room } from './send-message'

const KEEPS_FOCUS = ':focus-visible, [role="dialog"] *, [role="menu"] *'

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
    } else if (wasWriting.current && document.activeElement === document.body) {
      editor.current?.focus()
    }
  }, [isEditable, editor])

  // Whoever has opened the room with the pointer writes at once. Fields, dialogs and menus keep the
  // focus, and so does what the keyboard has reached. Who has come to talk may hold a letter for it.
  const writeAtOnce = useEffectEvent(() => {
    if (!isEditable || isVoiceType(Number(typeOfRoom(room)))) return
    if (!document.activeElement?.matches(KEEPS_FOCUS)) editor.current?.focus()
  })
  useEffect(() => writeAtOnce(), [])
}
