import { useRef, useState } from 'react'
import type { PopupPlace } from '../../components/Popup/Popup'

/** What a button opens beside itself. */
export function useToggle() {
  const button = useRef<HTMLButtonElement>(null)
  const [at, setAt] = useState<PopupPlace>()
  const close = () => setAt(undefined)
  const toggle = () => {
    const place = button.current?.getBoundingClientRect()
    setAt(at ? undefined : place && { x: place.right, y: place.top, height: place.height })
  }
  return { button, at, close, toggle }
}
