/** What opens above the page, or above something that lies there, and what may go once it is clicked. */
const PLACE = '.MuiModal-root, [role="dialog"], [role="menu"], [data-may-go]'

/**
 * The second click of a double one counts where the first did. Elsewhere it would press what has opened
 * below the pointer, what lay behind a dialog that has gone, or what has moved up.
 */
export function keepDoubleClicks(): void {
  let place: Element | null = null
  const keep = (event: MouseEvent) => {
    const met = event.target instanceof Element ? event.target.closest(PLACE) : null
    if (event.detail < 2) place = met
    else if (met !== place) {
      event.preventDefault()
      event.stopImmediatePropagation()
    }
  }
  // Its press alone would take the focus from whoever writes.
  addEventListener('mousedown', keep, true)
  addEventListener('click', keep, true)
  addEventListener('dblclick', keep, true)
}
