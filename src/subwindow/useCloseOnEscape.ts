import { useEffect, useEffectEvent } from 'react'

/** Closes the window by Escape, unless something in it took the key. */
export function useCloseOnEscape(mayClose = true) {
  const closeOnEscape = useEffectEvent((event: KeyboardEvent) => {
    if (event.key === 'Escape' && !event.defaultPrevented && mayClose) api.closeWindow()
  })
  useEffect(() => {
    addEventListener('keydown', closeOnEscape)
    return () => removeEventListener('keydown', closeOnEscape)
  }, [])
}
