/**
 * For what may close at a click: the second one of a double click would meet whatever lies behind.
 */
export function swallowSecondClick({ currentTarget }: { currentTarget: Element }) {
  const swallow = (event: MouseEvent) => {
    if (event.detail < 2 || currentTarget.isConnected) return
    event.preventDefault()
    event.stopPropagation()
  }
  addEventListener('click', swallow, { capture: true, once: true })
}
