import type { Size } from 'electron'

/** Content that fits small displays, and grows with large ones in the proportion 16 to 10. */
export function getWindowSize(display: Size): Size {
  if (display.width > 1920) {
    const width = Math.round(display.width * (display.width > 2560 ? 0.5 : 0.6))
    return { width, height: Math.round(width / 1.6) }
  }
  const isSmall = display.width <= 1280 || display.height <= 800
  return isSmall ? { width: 960, height: 600 } : { width: 1280, height: 800 }
}
