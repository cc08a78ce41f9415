/** For what may go at a click: the second one of a double click would meet whatever takes its place. */
export function swallowSecondClick({ currentTarget }: { currentTarget: Element }) {
  const swallow = (event: MouseEvent) => {
    if (event.detail < 2 || currentTarget.isConnected) return
    event.preventDefault()
    event.stopPropagation()
  }
  addEventListener('click', swallow, { capture: true, once: true })
}
