import { useState } from 'react'
import { getSingleInstance } from '../services/service-look-up'
import { StreamServices } from '../services/streams'

const CHOICE = 'editorExpend'
const CLOSED = '1'
const OPEN = '2'

/** Whether the chat beside the stage is closed: as the user left it, or else as the room suggests. */
export function useChatColumn(isClosedAtFirst: boolean) {
  const [choice, setChoice] = useState(() => localStorage.getItem(CHOICE))
  const isClosed = choice ? choice === CLOSED : isClosedAtFirst
  function toggle() {
    const next = isClosed ? OPEN : CLOSED
    if (isClosed)
      getSingleInstance(StreamServices).getStream('CHAT_MESSAGE_SCROLL_TO_BOTTOM').next(true)
    localStorage.setItem(CHOICE, next)
    setChoice(next)
  }
  return [isClosed, toggle] as const
}
