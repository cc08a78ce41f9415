import type { DynamicContent } from './option'
import { BezierPath, type Matrix, type PathStyles } from './paths'

export interface Layout {
  x: number
  y: number
  width: number
  height: number
}

/** Numbers, or text with a number; what is missing counts as 0. */
type ShapeArgs = Record<string, number | string | undefined>

export interface Shape {
  /** "shape", "ellipse" or "rect"; others aren't drawn. */
  type: string
  pathArgs?: ShapeArgs
  transform?: Matrix
  styles?: PathStyles
}

export interface Frame {
  alpha: number
  layout: Layout
  transform: Matrix
  maskPath?: BezierPath
  shapes: readonly Shape[]
}

/** A layer. One whose key contains ".matte" is not drawn: it cuts those that name it. */
export interface Sprite {
  imageKey: string
  matteKey?: string
  frames: readonly Frame[]
}

/** An animation as version 1 files describe it. Files of version 2 are brought to the same form. */
export interface Movie {
  movie?: { viewBox?: { width?: number; height?: number }; fps?: number; frames?: number }
  sprites?: readonly {
    imageKey?: string
    matteKey?: string
    frames?: readonly MovieFrame[]
  }[]
}

interface MovieFrame {
  alpha?: number
  layout?: Partial<Layout>
  transform?: Matrix
  clipPath?: string
  shapes?: readonly MovieShape[]
}

export interface MovieShape {
  type?: string
  args?: ShapeArgs
  transform?: Matrix
  styles?: PathStyles
}

const IDENTITY: Matrix = { a: 1, b: 0, c: 0, d: 1, tx: 0, ty: 0 }
const USUAL_FPS = 20

/** A loaded animation. */
export class VideoEntity {
  readonly videoSize: { width: number; height: number }
  readonly FPS: number
  readonly frames: number
  readonly sprites: readonly Sprite[]
  content: DynamicContent = {}
  /** The pictures of the content by their addresses; "loading" until they are there. */
  customImgMap = new Map<string, HTMLImageElement | 'loading'>()

  constructor(
    readonly version: '1.0' | '1.5' | '2.0',
    { movie, sprites = [] }: Movie,
    /** PNG and JPEG files as base64 text. */
    readonly images: Readonly<Record<string, string>>,
  ) {
    this.videoSize = { width: movie?.viewBox?.width ?? 0, height: movie?.viewBox?.height ?? 0 }
    this.FPS = movie?.fps || USUAL_FPS
    this.frames = movie?.frames ?? 0
    this.sprites = sprites.map(({ imageKey = '', matteKey, frames = [] }) => ({
      imageKey,
      matteKey,
      frames: toFrames(frames),
    }))
  }

  prepare(content: DynamicContent = {}): void {
    this.content = content
    this.customImgMap = new Map()
  }
}

function toFrames(frames: readonly MovieFrame[]): Frame[] {
  let kept: readonly Shape[] = []
  return frames.map(({ alpha = 0, layout, transform, clipPath, shapes = [] }) => {
    if (shapes[0]?.type !== 'keep')
      kept = shapes.map(({ type = '', args, ...look }) => ({ type, pathArgs: args, ...look }))
    return {
      alpha,
      layout: { x: 0, y: 0, width: 0, height: 0, ...layout },
      transform: transform ?? IDENTITY,
      maskPath: clipPath ? new BezierPath(clipPath) : undefined,
      shapes: kept,
    }
  })
}
