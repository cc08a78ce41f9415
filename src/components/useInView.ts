import { useEffect, useState } from 'react'

/** Whether the element that gets the ref can be seen. */
export function useInView<Element extends HTMLElement>() {
  const [element, setElement] = useState<Element | null>(null)
  const [isInView, setInView] = useState(false)
  useEffect(() => {
    if (!element) return
    // A busy page hears of several changes at once, the newest last.
    const observer = new IntersectionObserver(
      (changes) => setInView(Boolean(changes.at(-1)?.isIntersecting)),
      // The end of a list may lie a fraction of a pixel below what can be seen of it.
      { root: scrollerOf(element), rootMargin: '1px' },
    )
    observer.observe(element)
    return () => {
      observer.disconnect()
      setInView(false)
    }
  }, [element])
  return [setElement, isInView] as const
}

/** What lies around a list may cut off its end, which doesn't mean that it wasn't scrolled to. */
function scrollerOf(element: HTMLElement): HTMLElement | null {
  const parent = element.parentElement
  if (!parent) return null
  return /auto|scroll/.test(getComputedStyle(parent).overflowY) ? parent : scrollerOf(parent)
}
