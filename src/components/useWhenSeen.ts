import { useEffect, useEffectEvent, useState } from 'react'

/**
 * Calls `onSeen` when the element that gets the ref comes into view, as the end of a list does. It looks
 * anew with each `occasion`, since new rows may have pushed the element away or not; with none it
 * doesn't look.
 */
export function useWhenSeen<Element extends HTMLElement>(onSeen: () => void, occasion: unknown) {
  const [element, setElement] = useState<Element | null>(null)
  const tell = useEffectEvent(onSeen)
  useEffect(() => {
    if (!element || !occasion) return
    const observer = new IntersectionObserver(
      (changes) => {
        // A busy page hears of several changes at once, the newest last.
        if (changes.at(-1)?.isIntersecting) tell()
      },
      // The end of a list may lie a fraction of a pixel below what can be seen of it.
      { root: scrollerOf(element), rootMargin: '1px' },
    )
    observer.observe(element)
    return () => observer.disconnect()
  }, [element, occasion])
  return setElement
}

/** What lies around a list may cut off its end, which doesn't mean that it wasn't scrolled to. */
function scrollerOf(element: HTMLElement): HTMLElement | null {
  const parent = element.parentElement
  if (!parent) return null
  return /auto|scroll/.test(getComputedStyle(parent).overflowY) ? parent : scrollerOf(parent)
}
