/** In pixels: no hand is quite still while it clicks. */
const JITTER = 4

/**
 * A message that comes, or a room that gets another line, may move what is pressed away from below the
 * resting pointer. The browser gives that click to whatever lies around both places, where it does
 * nothing. It was meant for the control.
 */
export function keepMovedClicks(): void {
  let press: MouseEvent | undefined
  addEventListener('mousedown', (event) => (press = event), true)
  addEventListener(
    'click',
    (event) => {
      const { target: pressed, clientX = 0, clientY = 0 } = press ?? {}
      press = undefined
      const control = pressed instanceof Element && pressed.closest<HTMLElement>('button, a')
      const around = event.target
      if (!control || around === control || !(around as Element).contains(control)) return
      if (Math.hypot(event.clientX - clientX, event.clientY - clientY) > JITTER) return
      event.stopImmediatePropagation()
      control.click()
    },
    true,
  )
}
