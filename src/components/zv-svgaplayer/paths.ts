export interface Matrix {
  a: number
  b: number
  c: number
  d: number
  tx: number
  ty: number
}

/** From 0 to 1: red, green, blue and how opaque it is. */
type Colour = readonly [number, number, number, number]

export interface PathStyles {
  fill?: Colour
  stroke?: Colour
  strokeWidth?: number
  lineCap?: CanvasLineCap
  lineJoin?: CanvasLineJoin
  miterLimit?: number
  /** The lengths of a dash and of a gap, and where in them the line begins. */
  lineDash?: readonly number[]
}

export type Surface = CanvasRenderingContext2D | OffscreenCanvasRenderingContext2D

/** Something with an outline, which its styles fill and stroke. */
export abstract class Path {
  constructor(
    readonly transform?: Matrix,
    readonly styles?: PathStyles,
  ) {}

  protected abstract trace(surface: Surface): void

  /** The outline stays on the surface, so that it can cut what follows. */
  draw(surface: Surface): void {
    surface.save()
    if (this.styles) resetShapeStyles(surface, this.styles)
    if (this.transform) applyTransform(surface, this.transform)
    surface.beginPath()
    this.trace(surface)
    if (this.styles?.fill) surface.fill()
    if (this.styles?.stroke) surface.stroke()
    surface.restore()
  }
}

export function applyTransform(surface: Surface, { a, b, c, d, tx, ty }: Matrix): void {
  surface.transform(a, b, c, d, tx, ty)
}

export function resetShapeStyles(surface: Surface, styles: PathStyles): void {
  surface.strokeStyle = toCssColour(styles.stroke)
  surface.fillStyle = toCssColour(styles.fill)
  if (styles.strokeWidth) surface.lineWidth = styles.strokeWidth
  if (styles.lineCap) surface.lineCap = styles.lineCap
  if (styles.lineJoin) surface.lineJoin = styles.lineJoin
  if (styles.miterLimit) surface.miterLimit = styles.miterLimit
  if (styles.lineDash) {
    surface.setLineDash(styles.lineDash.slice(0, 2))
    surface.lineDashOffset = styles.lineDash[2] ?? 0
  }
}

function toCssColour(colour: Colour | undefined): string {
  if (!colour) return 'transparent'
  const [red, green, blue] = colour.map((part) => Math.trunc(255 * part))
  return `rgba(${red}, ${green}, ${blue}, ${colour[3]})`
}

const validMethods = 'MLHVCSQRZmlhvcsqrz'

/** An outline in the words of an SVG path, of which the format knows a part. */
export class BezierPath extends Path {
  constructor(
    readonly d: string,
    transform?: Matrix,
    styles?: PathStyles,
  ) {
    super(transform, styles)
  }

  protected trace(surface: Surface): void {
    const cursor = { x: 0, y: 0, x1: 0, y1: 0, x2: 0, y2: 0 }
    // An "e" belongs to a number.
    for (const [piece] of this.d.matchAll(/[a-df-z][^a-df-z]*/gi)) {
      const method = piece.charAt(0)
      if (!validMethods.includes(method)) continue
      const numbers = piece.slice(1).match(/[-+]?(\d+\.?\d*|\.\d+)(e[-+]?\d+)?/gi) ?? []
      drawBezierElement(surface, cursor, method, numbers.map(Number))
    }
  }
}

interface Cursor {
  x: number
  y: number
  /** The last control points. */
  x1: number
  y1: number
  x2: number
  y2: number
}

function drawBezierElement(surface: Surface, at: Cursor, method: string, numbers: number[]): void {
  const isRelative = method === method.toLowerCase()
  const { x: fromX, y: fromY } = isRelative ? at : { x: 0, y: 0 }
  const x = (index: number) => fromX + (numbers[index] ?? 0)
  const y = (index: number) => fromY + (numbers[index] ?? 0)
  switch (method.toUpperCase()) {
    case 'M':
      Object.assign(at, { x: x(0), y: y(1) })
      surface.moveTo(at.x, at.y)
      break
    case 'L':
      Object.assign(at, { x: x(0), y: y(1) })
      surface.lineTo(at.x, at.y)
      break
    case 'H':
      at.x = x(0)
      surface.lineTo(at.x, at.y)
      break
    case 'V':
      at.y = y(0)
      surface.lineTo(at.x, at.y)
      break
    case 'C':
      Object.assign(at, { x1: x(0), y1: y(1), x2: x(2), y2: y(3), x: x(4), y: y(5) })
      surface.bezierCurveTo(at.x1, at.y1, at.x2, at.y2, at.x, at.y)
      break
    case 'S':
      if (at.x1 && at.y1 && at.x2 && at.y2) {
        const mirrored = { x1: 2 * at.x - at.x2, y1: 2 * at.y - at.y2 }
        Object.assign(at, { ...mirrored, x2: x(0), y2: y(1), x: x(2), y: y(3) })
        surface.bezierCurveTo(at.x1, at.y1, at.x2, at.y2, at.x, at.y)
        break
      }
      Object.assign(at, { x1: x(0), y1: y(1), x: x(2), y: y(3) })
      surface.quadraticCurveTo(at.x1, at.y1, at.x, at.y)
      break
    case 'Q':
      Object.assign(at, { x1: x(0), y1: y(1), x: x(2), y: y(3) })
      surface.quadraticCurveTo(at.x1, at.y1, at.x, at.y)
      break
    case 'Z':
      surface.closePath()
  }
}

/** How far a control point lies from where a quarter of a circle begins, for a radius of 1. */
const ROUND = 0.5522848

export class EllipsePath extends Path {
  constructor(
    readonly x: number,
    readonly y: number,
    readonly radiusX: number,
    readonly radiusY: number,
    transform?: Matrix,
    styles?: PathStyles,
  ) {
    super(transform, styles)
  }

  protected trace(surface: Surface): void {
    const { x, y, radiusX, radiusY } = this
    const [left, right, top, bottom] = [x - radiusX, x + radiusX, y - radiusY, y + radiusY]
    const [dx, dy] = [radiusX * ROUND, radiusY * ROUND]
    surface.moveTo(left, y)
    surface.bezierCurveTo(left, y - dy, x - dx, top, x, top)
    surface.bezierCurveTo(x + dx, top, right, y - dy, right, y)
    surface.bezierCurveTo(right, y + dy, x + dx, bottom, x, bottom)
    surface.bezierCurveTo(x - dx, bottom, left, y + dy, left, y)
  }
}

export class RectPath extends Path {
  constructor(
    readonly x: number,
    readonly y: number,
    readonly width: number,
    readonly height: number,
    readonly cornerRadius: number,
    transform?: Matrix,
    styles?: PathStyles,
  ) {
    super(transform, styles)
  }

  protected trace(surface: Surface): void {
    const { x, y, width, height } = this
    const radius = Math.min(this.cornerRadius, width / 2, height / 2)
    const [right, bottom] = [x + width, y + height]
    surface.moveTo(x + radius, y)
    surface.arcTo(right, y, right, bottom, radius)
    surface.arcTo(right, bottom, x, bottom, radius)
    surface.arcTo(x, bottom, x, y, radius)
    surface.arcTo(x, y, right, y, radius)
    surface.closePath()
  }
}
