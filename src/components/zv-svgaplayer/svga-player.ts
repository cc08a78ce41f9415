import { fitInto } from './fit-into'
import { defaultOption, type Option } from './option'
import { sharedParser } from './parser'
import type { Matrix } from './paths'
import { Renderer } from './renderer'
import { Ticker } from './ticker'
import type { VideoEntity } from './video-entity'

const MANY_ROUNDS = 100
const SURFACE_MARK = 'data-svga-surface'

/** A part of the frames to play. */
interface Range {
  location: number
  length: number
}

/** Plays animations in one element of the page. */
export class SvgaPlayer {
  /** What earlier plays with `useCache` left, by address. */
  static readonly pools = new Map<string, Option>()

  readonly container: Element | null
  readonly drawingCanvas?: HTMLCanvasElement
  currentFrame = 0
  totalFrames = 0
  /** Scale and place of all that is drawn. */
  globalTransform?: Matrix
  clearsAfterStop = true
  readonly #mRenderer?: Renderer
  #ticker?: Ticker
  #mOption: Option = { ...defaultOption }
  /** Whoever plays something else, or stops, no longer waits for what is still loading. */
  #awaited?: symbol

  /** The container is a block, or a canvas to draw on as it is. */
  constructor(container: Element | string | null) {
    this.container = typeof container === 'string' ? document.querySelector(container) : container
    if (!this.container) console.warn('[svga_error]: container must not null !!!')
    if (this.container instanceof HTMLCanvasElement) this.drawingCanvas = this.container
    if (this.container instanceof HTMLDivElement) this.drawingCanvas = addSurface(this.container)
    const surface = this.drawingCanvas?.getContext('2d')
    if (surface) this.#mRenderer = new Renderer(this, surface)
  }

  get videoItem(): VideoEntity | undefined {
    return this.#mOption.videoItem
  }

  play(url: string, options?: Partial<Option>): void {
    if (!this.#mRenderer) return
    const given = options && { ...defaultOption, ...options }
    this.#mOption = { ...(SvgaPlayer.pools.get(url) ?? defaultOption), ...given }
    if (!(this.#mOption.loops > 0)) this.#mOption.clearsAfterStop = false
    const awaited = Symbol(url)
    this.#awaited = awaited
    const { videoItem } = this.#mOption
    if (videoItem) {
      this.#begin(url, videoItem)
      return
    }
    sharedParser.loadAssets(
      url,
      (animation) => this.#awaited === awaited && this.#begin(url, animation),
      (error) => this.#awaited === awaited && this.#mOption.onError?.(error),
    )
  }

  startAnimation(isReverse = false, range?: Range, fromFrame?: number): void {
    this.#ticker?.stop()
    this.#doStart(isReverse, range, fromFrame)
  }

  /** @offered */
  pauseAnimation(): void {
    this.stopAnimation(false)
  }

  stopAnimation(clear = true): void {
    this.#awaited = undefined
    this.#ticker?.stop()
    if (clear) this.clear()
  }

  /** @offered */
  setContentMode(mode: Option['contentMode']): void {
    this.#mOption.contentMode = mode
    this.#update()
  }

  clear(): void {
    this.#mRenderer?.clear()
  }

  #begin(url: string, animation: VideoEntity): void {
    const option = this.#mOption
    this.currentFrame = 0
    option.videoItem = animation
    animation.prepare(option.content)
    this.#mRenderer?.prepare()
    this.clear()
    this.#update()
    if (option.useCache) SvgaPlayer.pools.set(url, option)
    if (option.autoPlay) this.startAnimation(option.fillMode === 'Backward')
    else this.#ticker?.stop()
    option.onInit?.()
  }

  #doStart(isReverse: boolean, range?: Range, fromFrame?: number): void {
    const { videoItem, loops } = this.#mOption
    if (!videoItem) return
    const { frames, FPS } = videoItem
    const ticker = this.#ticker ?? this.#makeTicker()
    ticker.startTime = Math.max(0, range?.location ?? 0)
    ticker.endTime = Math.min(frames - 1, range ? range.location + range.length : frames)
    const count = range ? ticker.endTime - ticker.startTime + 1 : frames
    ticker.duration = (count * 1000) / FPS
    ticker.loops = loops > 0 ? loops : MANY_ROUNDS
    this.totalFrames = frames - 1
    if (isReverse) ticker.reverse(fromFrame)
    else ticker.start(fromFrame)
    // The first frame may have been wiped away since it was drawn.
    this.#update()
  }

  #makeTicker(): Ticker {
    const ticker = new Ticker()
    this.#ticker = ticker
    ticker.onUpdate = (passTime) => {
      const frame = Math.floor(passTime)
      if (frame === this.currentFrame) return
      this.currentFrame = frame
      this.#update()
      this.#mOption.onProcess?.(frame, this.totalFrames)
    }
    ticker.onComleteHandler = () => {
      const { clearsAfterStop = true, onFinished } = this.#mOption
      if (clearsAfterStop && this.clearsAfterStop) this.clear()
      onFinished?.()
    }
    return ticker
  }

  #update(): void {
    if (!this.videoItem) return
    this.#resize(this.videoItem)
    this.#mRenderer?.drawFrame(this.currentFrame)
  }

  #resize({ videoSize }: VideoEntity): void {
    const canvas = this.drawingCanvas
    if (!canvas || canvas === this.container) return
    const { clientWidth = videoSize.width, clientHeight = videoSize.height } =
      canvas.parentElement ?? {}
    const area = { width: clientWidth, height: clientHeight }
    const {
      surface,
      globalTransform,
      display = '',
    } = fitInto(videoSize, area, this.#mOption.contentMode)
    this.globalTransform = globalTransform
    // Setting them empties the surface, even to what they are.
    if (canvas.width !== surface.width) canvas.width = surface.width
    if (canvas.height !== surface.height) canvas.height = surface.height
    canvas.style.transform = display
  }
}

function addSurface(container: HTMLDivElement): HTMLCanvasElement {
  for (const old of container.querySelectorAll(`[${SURFACE_MARK}]`)) old.remove()
  const canvas = document.createElement('canvas')
  canvas.setAttribute(SURFACE_MARK, '')
  canvas.style.backgroundColor = 'transparent'
  canvas.style.verticalAlign = 'top'
  container.style.textAlign = 'left'
  container.append(canvas)
  return canvas
}
