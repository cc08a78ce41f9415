import { expect, test } from 'vitest'
import { getWindowSize } from './main-window-size'

test.each([
  ['1366x768', '960x600'],
  ['1280x1024', '960x600'],
  ['1920x1080', '1280x800'],
  ['2048x1152', '1229x768'],
  ['2560x1440', '1536x960'],
  ['3840x2160', '1920x1200'],
])('a display of %s gets a main window of %s', (display, size) => {
  const [width = 0, height = 0] = display.split('x').map(Number)
  const window = getWindowSize({ width, height })
  expect(`${window.width}x${window.height}`).toBe(size)
})
