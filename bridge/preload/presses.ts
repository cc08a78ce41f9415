import { ipcRenderer } from 'electron'
import { PRESSED } from '#common/ipc/window'

/** Tells the host of each key and button that a person presses, but not which. */
export function tellPresses() {
  let last = 0
  const tell = ({ isTrusted, timeStamp, repeat }: Event & { repeat?: boolean }) => {
    // A held key repeats itself. A button has two events, and a screen reader only the second.
    if (!isTrusted || repeat || timeStamp === last) return
    last = timeStamp
    ipcRenderer.send(PRESSED)
  }
  for (const name of ['keydown', 'pointerdown', 'mousedown']) addEventListener(name, tell, true)
}

const RIGHT_BUTTON = 2

/**
 * Many speak while they hold a side button of the mouse, with which the browser goes back, over a frame
 * too: they would leave the room that is shown, and lose what they write there.
 */
export function ignoreSideButtons() {
  const stay = (event: MouseEvent) => {
    if (event.button > RIGHT_BUTTON) event.preventDefault()
  }
  // The press would take the caret away from whoever writes while he speaks.
  for (const name of ['mousedown', 'mouseup'] as const) addEventListener(name, stay, true)
}
