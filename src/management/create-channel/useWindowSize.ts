import { useLayoutEffect, useRef } from 'react'

const CHANGE_DELAY = 300

/** The window takes the size with the page, and a moment after that has changed. */
export function useWindowSize(width: number, height: number, center = false) {
  const isSized = useRef(false)
  useLayoutEffect(() => {
    const resize = () => {
      api.resizeWindow({ width, height, center })
    }
    if (!isSized.current) {
      isSized.current = true
      resize()
      return
    }
    const timer = setTimeout(resize, CHANGE_DELAY)
    return () => clearTimeout(timer)
  }, [width, height, center])
}
