import { useEffect, useRef, useState } from 'react'

/** For what stands there while the pointer does, and a moment longer, so that it can be reached. */
export function useLingering(milliseconds: number) {
  const [isOpen, setOpen] = useState(false)
  const hiding = useRef<ReturnType<typeof setTimeout>>(undefined)
  useEffect(() => () => clearTimeout(hiding.current), [])

  function show() {
    clearTimeout(hiding.current)
    setOpen(true)
  }
  function hide() {
    clearTimeout(hiding.current)
    hiding.current = setTimeout(() => setOpen(false), milliseconds)
  }
  return { isOpen, show, hide }
}
