import { type RefObject, useEffect, useRef } from 'react'

/**
 * Keys reach only what has the focus. It falls to the page's body when a clicked control goes away
 * or can't be used any more: the topmost dialog takes it then, so that Escape still closes it.
 */
export function useFallenFocus(isOpen: boolean): RefObject<HTMLDivElement | null> {
  const dialog = useRef<HTMLDivElement>(null)
  useEffect(() => {
    if (!isOpen) return
    const take = () => {
      const isTopmost = dialog.current?.ariaHidden !== 'true'
      if (!isTopmost || document.activeElement !== document.body) return
      dialog.current?.querySelector<HTMLElement>('[role=dialog]')?.focus()
    }
    // Only then is it known whether something else gets it.
    const takeLater = () => setTimeout(take)
    addEventListener('focusout', takeLater)
    return () => removeEventListener('focusout', takeLater)
  }, [isOpen])
  return dialog
}
