import type { PictureContent, TextContent } from './option'
import type { Surface } from './paths'
import type { Layout, VideoEntity } from './video-entity'

const defaultFontFamily = 'Arial,"Microsoft Yahei"'

/** A number, or text with one; anything else counts as 0. */
export function getNumb(value: unknown): number {
  const number = typeof value === 'string' || typeof value === 'number' ? Number(value) : 0
  return Number.isFinite(number) ? number : 0
}

/** Runs of text on a layer, one behind the other. */
export function drawCustomText(surface: Surface, layout: Layout, content: TextContent): void {
  const { offset, isCenter, isCut, child = [], color = '' } = content
  const { width, height } = layout
  const x0 = getNumb(offset?.x)
  const y0 = getNumb(offset?.y)
  surface.save()
  surface.textBaseline = 'hanging'
  surface.fillStyle = color
  if (isCut) {
    surface.beginPath()
    surface.rect(0, 0, width, height)
    surface.clip()
  }
  const runs = child.map((run) => {
    const size = run.size || content.size || 10
    const weight = (run.bold ?? content.bold) ? 'bold' : 'normal'
    const font = `${weight} ${size}px ${run.family || content.family || defaultFontFamily}`
    surface.font = font
    return { run, size, font, width: surface.measureText(run.value).width }
  })
  const total = runs.reduce((sum, run) => sum + run.width, 0)
  let x = x0 + (isCenter ? (width - (total + x0)) / 2 : x0)
  for (const { run, size, font, width: runWidth } of runs) {
    surface.font = font
    surface.fillStyle = run.color || color
    const shadowBlur = run.shadowBlur || content.shadowBlur
    if (shadowBlur) {
      surface.shadowBlur = shadowBlur
      surface.shadowColor = run.shadowColor || content.shadowColor || ''
      surface.shadowOffsetX = run.shadowOffsetX || content.shadowOffsetX || 0
      surface.shadowOffsetY = run.shadowOffsetY || content.shadowOffsetY || 0
    }
    surface.fillText(run.value, x, isCenter ? (height - size) / 2 + y0 : y0)
    x += runWidth
  }
  surface.restore()
}

/** Pictures on a layer. One that isn't there yet is loaded once, and `onLoaded` told. */
export function drawCustomImg(
  surface: Surface,
  layout: Layout,
  { child = [] }: PictureContent,
  { customImgMap }: VideoEntity,
  onLoaded: () => void,
): void {
  for (const { value, width = 0, height = 0, offset, isRound } of child) {
    const picture = customImgMap.get(value)
    if (!picture) {
      customImgMap.set(value, 'loading')
      const loading = new Image()
      loading.onload = () => {
        customImgMap.set(value, loading)
        onLoaded()
      }
      loading.src = value
    } else if (picture !== 'loading') {
      const place = { x: getNumb(offset?.x), y: getNumb(offset?.y) }
      const size = { width: width || layout.width, height: height || layout.height }
      drawRoundImg(surface, picture, { ...place, ...size }, isRound)
    }
  }
}

function drawRoundImg(
  surface: Surface,
  picture: HTMLImageElement,
  { x, y, width, height }: Layout,
  isRound = false,
): void {
  surface.save()
  if (isRound) {
    const radius = Math.min(width, height) / 2
    surface.beginPath()
    surface.arc(x + radius, y + radius, radius, 0, 2 * Math.PI)
    surface.clip()
  }
  surface.drawImage(picture, x, y, width, height)
  surface.restore()
}
