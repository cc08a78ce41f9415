import type { Option } from './option'
import type { Matrix } from './paths'

interface Size {
  width: number
  height: number
}

interface Fit {
  /** In pixels. */
  surface: Size
  /** Applied to all that is drawn. */
  globalTransform?: Matrix
  /** Scales the surface's element on the page. */
  display?: string
}

/** A surface as large as its place, or, where the animation is larger, one that is shown smaller. */
export function fitInto(video: Size, area: Size, mode: Option['contentMode']): Fit {
  const { x, y, sx, sy } = place(video, area, mode)
  if (area.width >= video.width && area.height >= video.height)
    return { surface: area, globalTransform: { a: sx, b: 0, c: 0, d: sy, tx: x, ty: y } }
  // Elements are scaled about their centre.
  const tx = x + (video.width * sx - video.width) / 2
  const ty = y + (video.height * sy - video.height) / 2
  return { surface: video, display: `matrix(${sx}, 0.0, 0.0, ${sy}, ${tx}, ${ty})` }
}

/** Where the animation's corner comes to stand, and how large it is drawn. */
function place(video: Size, area: Size, mode: Option['contentMode']) {
  const sx = area.width / video.width
  const sy = area.height / video.height
  if (mode === 'Fill') return { x: 0, y: 0, sx, sy }
  if (mode !== 'AspectFit' && mode !== 'AspectFill') return { x: 0, y: 0, sx: 1, sy: 1 }
  const scale = mode === 'AspectFit' ? Math.min(sx, sy) : Math.max(sx, sy)
  return {
    x: (area.width - video.width * scale) / 2,
    y: (area.height - video.height * scale) / 2,
    sx: scale,
    sy: scale,
  }
}
