import { useEffect, useEffectEvent } from 'react'

/** Hears the key unless something in the page took it, such as an open menu. */
export function useOnEscape(task: () => void, isWanted = true) {
  const listen = useEffectEvent((event: KeyboardEvent) => {
    if (event.key === 'Escape' && !event.defaultPrevented && isWanted) task()
  })
  useEffect(() => {
    addEventListener('keydown', listen)
    return () => removeEventListener('keydown', listen)
  }, [])
}
