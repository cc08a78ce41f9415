/** Takes the focus for what has opened over the page, and gives it back once that goes. For `ref`. */
export function holdFocus(element: HTMLElement | null): () => void {
  const before = document.activeElement
  element?.focus()
  return () => {
    if (before instanceof HTMLElement) before.focus({ preventScroll: true })
  }
}
