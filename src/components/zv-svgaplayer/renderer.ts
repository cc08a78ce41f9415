import { drawCustomImg, drawCustomText, getNumb } from './dynamic-content'
import { applyTransform, BezierPath, EllipsePath, RectPath, type Surface } from './paths'
import type { SvgaPlayer } from './svga-player'
import type { Shape, Sprite } from './video-entity'

const MATTE = '.matte'
const BARELY_VISIBLE = 0.05
/** How PNG and JPEG files begin as base64 text. Others, such as sounds, aren't drawn. */
const PICTURE = /^(iVBO|\/9j\/)/

/** Draws single frames of the player's animation. */
export class Renderer {
  #isReady = false
  #bitmaps = new Map<string, ImageBitmap>()
  /** What was asked for while the pictures weren't ready. */
  #awaitedFrame?: number
  #shownFrame?: number
  /** Where mattes are drawn before they cut. */
  #matteSurface?: OffscreenCanvasRenderingContext2D | null

  constructor(
    private readonly player: SvgaPlayer,
    private readonly surface: CanvasRenderingContext2D,
  ) {}

  /** Decodes the pictures of the player's animation. */
  async prepare(): Promise<void> {
    const bitmaps = new Map<string, ImageBitmap>()
    this.#bitmaps = bitmaps
    this.#awaitedFrame = undefined
    const pictures = Object.entries(this.player.videoItem?.images ?? {})
    this.#isReady = pictures.length === 0
    if (this.#isReady) return
    const decoding = pictures.map(async ([key, data]) => {
      if (!PICTURE.test(data)) return
      const file = await fetch(`data:;base64,${data}`)
      bitmaps.set(withoutMatte(key), await createImageBitmap(await file.blob()))
    })
    // One that can't be decoded takes nothing else away.
    await Promise.allSettled(decoding)
    if (this.#bitmaps !== bitmaps) return
    this.#isReady = true
    if (this.#awaitedFrame !== undefined) this.drawFrame(this.#awaitedFrame)
  }

  clear(): void {
    this.#awaitedFrame = undefined
    this.#shownFrame = undefined
    this.#wipe()
  }

  drawFrame(frame: number): void {
    if (!this.#isReady) {
      this.#awaitedFrame = frame
      return
    }
    this.#shownFrame = frame
    this.#wipe()
    const sprites = this.player.videoItem?.sprites ?? []
    if (sprites[0]?.imageKey.includes(MATTE)) this.#drawWithMattes(sprites, frame)
    else for (const sprite of sprites) this.#drawSprite(this.surface, sprite, frame)
  }

  #wipe(): void {
    const { width, height } = this.surface.canvas
    this.surface.clearRect(0, 0, width, height)
  }

  /** Layers that name the same matte are drawn together, then cut. */
  #drawWithMattes(sprites: readonly Sprite[], frame: number): void {
    const mattes = new Map<string, Sprite>()
    let group = ''
    const closeGroup = () => {
      const matte = mattes.get(group)
      if (matte) this.#cut(matte, frame)
    }
    for (const sprite of sprites) {
      const { imageKey, matteKey = '' } = sprite
      if (imageKey.includes(MATTE)) {
        mattes.set(imageKey, sprite)
        continue
      }
      if (matteKey !== group) closeGroup()
      group = matteKey
      this.#drawSprite(this.surface, sprite, frame)
    }
    closeGroup()
  }

  /** Keeps what the matte covers. It is drawn aside: each of its shapes would cut for itself. */
  #cut(matte: Sprite, frame: number): void {
    const { width, height } = this.surface.canvas
    this.#matteSurface ??= new OffscreenCanvas(width, height).getContext('2d')
    if (!this.#matteSurface) return
    const { canvas } = this.#matteSurface
    // Setting its size empties it.
    Object.assign(canvas, { width, height })
    this.#drawSprite(this.#matteSurface, matte, frame)
    this.surface.save()
    this.surface.globalCompositeOperation = 'destination-in'
    this.surface.drawImage(canvas, 0, 0)
    this.surface.restore()
  }

  #drawSprite(surface: Surface, sprite: Sprite, frameIndex: number): void {
    const { globalTransform, videoItem } = this.player
    const frame = sprite.frames[frameIndex]
    if (!videoItem || !frame || frame.alpha < BARELY_VISIBLE) return
    surface.save()
    if (globalTransform) applyTransform(surface, globalTransform)
    surface.globalAlpha = frame.alpha
    applyTransform(surface, frame.transform)
    const key = withoutMatte(sprite.imageKey)
    const bitmap = this.#bitmaps.get(key)
    if (bitmap) {
      if (frame.maskPath) {
        frame.maskPath.draw(surface)
        surface.clip()
      }
      surface.drawImage(bitmap, 0, 0)
    }
    for (const shape of frame.shapes) toPath(shape)?.draw(surface)
    const content = videoItem.content[key]
    if (content?.type === 1)
      drawCustomImg(surface, frame.layout, content, videoItem, () => this.#drawAgain())
    else if (content) drawCustomText(surface, frame.layout, content)
    surface.restore()
  }

  #drawAgain(): void {
    if (this.#shownFrame !== undefined) this.drawFrame(this.#shownFrame)
  }
}

const withoutMatte = (imageKey: string) => imageKey.replace(MATTE, '')

function toPath({ type, pathArgs, transform, styles }: Shape) {
  if (!pathArgs) return undefined
  const number = (name: string) => getNumb(pathArgs[name])
  const [x, y] = [number('x'), number('y')]
  if (type === 'shape' && pathArgs.d) return new BezierPath(String(pathArgs.d), transform, styles)
  if (type === 'ellipse')
    return new EllipsePath(x, y, number('radiusX'), number('radiusY'), transform, styles)
  if (type === 'rect') {
    const [width, height] = [number('width'), number('height')]
    return new RectPath(x, y, width, height, number('cornerRadius'), transform, styles)
  }
  return undefined
}
