import { integerOf } from '../engine-values'

interface Original {
  originUrl?: string
  originWidth: number | string
  originHeight: number | string
  /** Limit of the shorter side. */
  min?: number
}

/** Without an address there is nothing to draw, so the size is left open as well. */
type ReducedPicture = { url: string; width: number; height: number } | { url: '' }

/** The picture servers hand out every picture in two reduced sizes, named by a suffix. */
export function setImageInfoFromOrigin(original: Original): ReducedPicture {
  const { originUrl: url, min = 198 } = original
  if (!url) return { url: '' }
  const width = integerOf(original.originWidth) ?? 0
  const height = integerOf(original.originHeight) ?? 0
  if (Math.min(width, height) <= min) return { url, width, height }
  const suffix = min === 198 ? '198' : 'base'
  return width >= height
    ? { url: `${url}/rs${suffix}`, width: Math.ceil((width * min) / height), height: min }
    : { url: `${url}/rsh${suffix}`, width: min, height: Math.ceil((height * min) / width) }
}
