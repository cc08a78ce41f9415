/*
 * Checks the simulated screen with a size from the environment and no real display. The module
 * keeps its displays and pointer between tests, so their order matters: the setting counts only
 * when the displays are first asked for, which happens in the test of sizes.
 */
import { afterAll, beforeEach, expect, test, vi } from 'vitest'
import { application, connectApplication } from './application.ts'
import { changeDisplays, parseDisplaySize, placePointer, screen } from './screen.ts'

beforeEach(() => {
  // An empty DISPLAY keeps xdotool from being asked, so ZV_SCREEN decides on any machine.
  vi.stubEnv('DISPLAY', '')
  vi.stubEnv('ZV_SCREEN', '1366x768@2')
  connectApplication({ ...application, isReady: () => true })
})
// Tests in other files of this process expect the usual screen.
afterAll(() => vi.unstubAllEnvs())

test('nothing of the screen can be touched before the application is ready', () => {
  connectApplication({ ...application, isReady: () => false })
  expect(() => screen.getPrimaryDisplay()).toThrow("can't be used before the app 'ready' event")
  expect(() => screen.on('display-added', () => {})).toThrow("before the app 'ready' event")
})

test('takes its size from the setting and finds displays by point and by area', () => {
  expect(screen.getPrimaryDisplay()).toMatchObject({
    bounds: { x: 0, y: 0, width: 1366, height: 768 },
    scaleFactor: 2,
  })
  const events: unknown[][] = []
  screen.on('display-added', (_, display) => events.push(['added', display.id]))
  screen.on('display-removed', (_, display) => events.push(['removed', display.id]))
  screen.on('display-metrics-changed', (_, display, metrics) => events.push([display.id, metrics]))

  changeDisplays({ width: 1000, height: 800, scale: 2 }, { width: 500, height: 400 })
  const [left, right] = screen.getAllDisplays()
  expect(screen.getDisplayNearestPoint({ x: 999, y: 0 })).toBe(left)
  expect(screen.getDisplayNearestPoint({ x: 1000, y: 0 })).toBe(right)
  // The left display ends at x 999, 401 away; the right one ends at y 399, only 301 away.
  expect(screen.getDisplayNearestPoint({ x: 1400, y: 700 })).toBe(right)
  // The area covers 100 × 100 of the left display and 200 × 100 of the right one.
  expect(screen.getDisplayMatching({ x: 900, y: 0, width: 300, height: 100 })).toBe(right)
  // It touches neither display, and the first one wins a tie.
  expect(screen.getDisplayMatching({ x: -900, y: 0, width: 300, height: 100 })).toBe(left)
  changeDisplays({ width: 1000, height: 800, scale: 2 })
  // The scale stayed 2, so it is not among the metrics. The last change leaves display 1 as it was
  // and reports only the removal.
  expect(events).toEqual([
    [1, ['bounds', 'workArea']],
    ['added', 2],
    ['removed', 2],
  ])
})

test('the pointer stands where a test puts it', () => {
  placePointer({ x: 5, y: 6 })
  expect(screen.getCursorScreenPoint()).toEqual({ x: 5, y: 6 })
  // Without a real display to ask, the pointer falls back to the origin.
  placePointer(null)
  expect(screen.getCursorScreenPoint()).toEqual({ x: 0, y: 0 })
})

// "0x0" has the right form and fails for its zeros; the others do not match the form.
test.each(['', '0x0', '1920', '1920x1080@', '-1x5'])('"%s" is no display size', (text) => {
  expect(parseDisplaySize(text)).toBeNull()
})
