/*
 * Stands in for Electron's screen module with displays that are laid out from a size and can be
 * changed by tests. The first size comes from the real display, the environment or a default, and
 * is kept until `changeDisplays` replaces it and emits the events for the difference. Applications
 * reach the one shared instance through a proxy that checks readiness, while the two test helpers
 * act on it directly.
 */
import { execFileSync } from 'node:child_process'
import { EventEmitter } from 'node:events'
import { application } from './application.ts'
import { createEvent } from './event.ts'

export interface DisplaySize extends Electron.Size {
  scale?: number
}

/** Reads "1366x768" or "1366x768@2": the size as pages measure it, and device pixels per pixel. */
export function parseDisplaySize(text: string): DisplaySize | null {
  // Without a match all parts are undefined, and `Number` makes them NaN, which the next line
  // refuses like a zero. A missing or zero scale becomes 1.
  const [, width, height, scale] = /^(\d+)x(\d+)(?:@(\d+(?:\.\d+)?))?$/.exec(text) ?? []
  if (!Number(width) || !Number(height)) return null
  return { width: Number(width), height: Number(height), scale: Number(scale) || 1 }
}

/** Displays stand side by side, the primary one at the left. */
function layOut(sizes: DisplaySize[]): Electron.Display[] {
  // The left edge of the next display: widths 1000 and 500 give the edges 0 and 1000.
  let x = 0
  return sizes.map(({ width, height, scale = 1 }, index) => {
    const bounds = { x, y: 0, width, height }
    x += width
    return {
      id: index + 1,
      label: `Display ${index + 1}`,
      bounds,
      workArea: bounds,
      size: { width, height },
      workAreaSize: { width, height },
      scaleFactor: scale,
      nativeOrigin: { x: Math.round(bounds.x * scale), y: 0 },
      rotation: 0,
      internal: index === 0,
      detected: true,
      monochrome: false,
      colorDepth: 24,
      depthPerComponent: 8,
      colorSpace: '{primaries:BT709, transfer:SRGB, matrix:RGB, range:FULL}',
      displayFrequency: 60,
      maximumCursorSize: { width: 64, height: 64 },
      accelerometerSupport: 'unknown',
      touchSupport: 'unknown',
    }
  })
}

/** What xdotool says of the real display, or null without a display or without the tool. */
function askDisplay(...args: string[]): string | null {
  if (!process.env.DISPLAY) return null
  try {
    // This blocks the process, for two seconds at most. A missing tool, a failing exit and a
    // timeout all throw and end as null.
    return execFileSync('xdotool', args, { encoding: 'utf8', stdio: 'pipe', timeout: 2000 }).trim()
  } catch {
    return null
  }
}

/**
 * The real display goes before ZV_SCREEN, and that before 1920 × 1080. The tool answers with two
 * numbers and a space between, so "1366 768" becomes "1366x768" for the parser.
 */
export function primaryDisplaySize(): DisplaySize {
  const real = askDisplay('getdisplaygeometry')?.replace(' ', 'x') ?? ''
  return (
    parseDisplaySize(real) ??
    parseDisplaySize(process.env.ZV_SCREEN ?? '') ?? { width: 1920, height: 1080 }
  )
}

/**
 * Distance to the nearest pixel of the rectangle, 0 inside it. The last pixel is at `x + width -
 * 1`: for a display 1000 wide at 0, the point x 1000 is 1 away and so belongs to a neighbour that
 * starts there.
 */
function distance(point: Electron.Point, { x, y, width, height }: Electron.Rectangle): number {
  return Math.hypot(
    Math.max(x - point.x, 0, point.x - (x + width - 1)),
    Math.max(y - point.y, 0, point.y - (y + height - 1)),
  )
}

function sharedArea(a: Electron.Rectangle, b: Electron.Rectangle): number {
  const width = Math.min(a.x + a.width, b.x + b.width) - Math.max(a.x, b.x)
  const height = Math.min(a.y + a.height, b.y + b.height) - Math.max(a.y, b.y)
  // Rectangles that lie apart give negative sides. Each is raised to 0 before multiplying, as two
  // negative ones would otherwise yield a positive area.
  return Math.max(width, 0) * Math.max(height, 0)
}

type Metric = 'bounds' | 'workArea' | 'scaleFactor'

function changedMetrics(before: Electron.Display, after: Electron.Display): Metric[] {
  const metrics: Metric[] = ['bounds', 'workArea', 'scaleFactor']
  // Compared as text because `bounds` and `workArea` are new objects in every layout and would
  // never be identical.
  return metrics.filter((key) => JSON.stringify(before[key]) !== JSON.stringify(after[key]))
}

class Displays
  extends EventEmitter
  implements
    Pick<
      Electron.Screen,
      | 'getPrimaryDisplay'
      | 'getAllDisplays'
      | 'getCursorScreenPoint'
      | 'getDisplayNearestPoint'
      | 'getDisplayMatching'
      | 'screenToDipPoint'
    >
{
  /**
   * Null until somebody first asks. Later changes of the environment or the real display go
   * unnoticed; only `change` replaces the list. The type promises at least one display, on which
   * the primary one and the `reduce` calls below rely.
   */
  #displays: [Electron.Display, ...Electron.Display[]] | null = null
  pointer: Electron.Point | null = null

  getAllDisplays(): [Electron.Display, ...Electron.Display[]] {
    this.#displays ??= layOut([primaryDisplaySize()]) as [Electron.Display]
    return this.#displays
  }

  getPrimaryDisplay(): Electron.Display {
    return this.getAllDisplays()[0]
  }

  getCursorScreenPoint(): Electron.Point {
    // A copy, so that a caller can't move the pointer by changing the result.
    if (this.pointer) return { ...this.pointer }
    const place = /^X=(\d+)\nY=(\d+)/.exec(askDisplay('getmouselocation', '--shell') ?? '')
    return { x: Number(place?.[1] ?? 0), y: Number(place?.[2] ?? 0) }
  }

  getDisplayNearestPoint(point: Electron.Point): Electron.Display {
    // Only a smaller distance replaces the candidate, so the display further left wins a tie.
    return this.getAllDisplays().reduce((nearest, display) =>
      distance(point, display.bounds) < distance(point, nearest.bounds) ? display : nearest,
    )
  }

  getDisplayMatching(rect: Electron.Rectangle): Electron.Display {
    // An area that touches no display gets the primary one, since 0 is not greater than 0.
    return this.getAllDisplays().reduce((best, display) =>
      sharedArea(rect, display.bounds) > sharedArea(rect, best.bounds) ? display : best,
    )
  }

  /** Displays lie beside each other in pixels of the screen too, each scaled by its own factor. */
  screenToDipPoint({ x, y }: Electron.Point): Electron.Point {
    // The last display that starts at or before x. A point left of all of them counts from the
    // primary one.
    const display =
      this.getAllDisplays().findLast(({ nativeOrigin }) => x >= nativeOrigin.x) ??
      this.getPrimaryDisplay()
    // With two displays of width 1000 and scale 2, the second starts at pixel 2000, so pixel 2400
    // becomes 1000 + 400 / 2 = 1200.
    const { bounds, nativeOrigin, scaleFactor } = display
    return {
      x: Math.round(bounds.x + (x - nativeOrigin.x) / scaleFactor),
      y: Math.round(bounds.y + (y - nativeOrigin.y) / scaleFactor),
    }
  }

  change(sizes: [DisplaySize, ...DisplaySize[]]): void {
    const before = this.getAllDisplays()
    const after = layOut(sizes) as [Electron.Display, ...Electron.Display[]]
    // Stored before any event goes out, so listeners that ask for the displays get the new ones.
    this.#displays = after
    // Displays are matched by position, which is also their id, so a shorter list always loses
    // those at the end.
    for (const removed of before.slice(after.length)) {
      this.emit('display-removed', createEvent(), removed)
    }
    after.forEach((display, index) => {
      const earlier = before[index]
      const metrics = earlier && changedMetrics(earlier, display)
      // No earlier display at this position means a new one. An empty list of metrics is truthy,
      // so an unchanged display gets past this and emits nothing.
      if (!metrics) this.emit('display-added', createEvent(), display)
      else if (metrics.length) {
        this.emit('display-metrics-changed', createEvent(), display, metrics)
      }
    })
  }
}

const displays = new Displays()

/** Like Electron's, the whole module refuses to be touched before the application is ready. */
export const screen = new Proxy(displays, {
  get(target, property) {
    if (!application.isReady()) {
      throw new Error("The 'screen' module can't be used before the app 'ready' event")
    }
    // The getter runs and methods are bound on the target itself: the private `#displays` does not
    // exist on the proxy, and reading it there would throw.
    const value = Reflect.get(target, property, target)
    return typeof value === 'function' ? value.bind(target) : value
  },
})

/** Gives the machine other displays, as if a person had plugged or resized them. */
export function changeDisplays(...sizes: [DisplaySize, ...DisplaySize[]]): void {
  displays.change(sizes)
}

/** Puts the pointer where a test wants it; null gives it back to the real display. */
export function placePointer(point: Electron.Point | null): void {
  displays.pointer = point
}
