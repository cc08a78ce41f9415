import { type RefObject, useEffect, useRef } from 'react'

/** Focuses the element as it appears, unless something in the same frame already has the focus, such
 * as a field to type into. */
export function useFocusUnlessInside<Part extends HTMLElement>(
  frame: string,
): RefObject<Part | null> {
  const element = useRef<Part>(null)
  useEffect(() => {
    const hasFocus = element.current?.closest(frame)?.contains(document.activeElement)
    if (!hasFocus) element.current?.focus()
  }, [frame])
  return element
}
