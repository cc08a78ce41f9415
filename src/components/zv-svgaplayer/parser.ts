import { strFromU8, unzipSync, unzlibSync } from 'fflate'
import { decode } from '#common/voice/signalling/codec'
import {
  LineCap,
  LineJoin,
  type MovieEntity,
  type RGBAColor,
  readMovieEntity,
  type ShapeEntity,
  type ShapeStyle,
  ShapeType,
} from './movie.js'
import type { PathStyles } from './paths'
import { type Movie, type MovieShape, VideoEntity } from './video-entity'

/** How each zip archive begins. */
const ZIP = [0x50, 0x4b, 0x03, 0x04]
const SLICE = 32_768

/** Downloads animations and reads both kinds of file. */
export class Parser {
  async loadAssets(
    url: string,
    onLoaded: (animation: VideoEntity) => void,
    onFailed: (error: unknown) => void,
  ): Promise<void> {
    let animation: VideoEntity
    try {
      const reply = await fetch(url)
      if (!reply.ok) throw new Error(`The animation can't be loaded: ${reply.status}`)
      animation = readAnimation(new Uint8Array(await reply.arrayBuffer()))
    } catch (error) {
      console.error('[svga_error]:', error)
      onFailed(error)
      return
    }
    onLoaded(animation)
  }
}

export const sharedParser = new Parser()

const readAnimation = (file: Uint8Array) =>
  ZIP.every((byte, place) => file[place] === byte) ? readArchive(file) : readMessage(file)

function readArchive(archive: Uint8Array): VideoEntity {
  const files = unzipSync(archive)
  const read = (name: string) => {
    const file = files[name]
    if (!file) throw new Error(`The animation lacks ${name}`)
    return file
  }
  const movie: Movie & { images?: Record<string, string> } = JSON.parse(
    strFromU8(read('movie.spec')),
  )
  const images = Object.entries(movie.images ?? {}).map(([key, name]) => [
    key,
    toBase64(read(`${name}.png`)),
  ])
  const version = 'movie.binary' in files ? '1.5' : '1.0'
  return new VideoEntity(version, movie, Object.fromEntries(images))
}

function readMessage(file: Uint8Array): VideoEntity {
  const { params, images, sprites } = ProtoMovieEntity.decode(unzlibSync(file))
  const { viewBoxWidth: width, viewBoxHeight: height, fps, frames } = params ?? {}
  const movie: Movie = {
    movie: { viewBox: { width, height }, fps, frames },
    sprites: sprites.map((sprite) => ({
      ...sprite,
      frames: sprite.frames.map((frame) => ({ ...frame, shapes: frame.shapes.map(toShape) })),
    })),
  }
  const texts = Object.entries(images).map(([key, bytes]) => [key, toBase64(bytes)])
  return new VideoEntity('2.0', movie, Object.fromEntries(texts))
}

const ProtoMovieEntity = {
  decode: (bytes: Uint8Array): MovieEntity => decode(readMovieEntity, bytes),
}

const SHAPE_TYPES = {
  [ShapeType.SHAPE]: 'shape',
  [ShapeType.RECT]: 'rect',
  [ShapeType.ELLIPSE]: 'ellipse',
  [ShapeType.KEEP]: 'keep',
}

function toShape({ type, shape, rect, ellipse, styles, transform }: ShapeEntity): MovieShape {
  return {
    type: SHAPE_TYPES[type],
    args: { ...(shape ?? rect ?? ellipse) },
    transform,
    styles: styles && toStyles(styles),
  }
}

const LINE_CAPS = {
  [LineCap.LineCap_BUTT]: 'butt',
  [LineCap.LineCap_ROUND]: 'round',
  [LineCap.LineCap_SQUARE]: 'square',
} as const
const LINE_JOINS = {
  [LineJoin.LineJoin_MITER]: 'miter',
  [LineJoin.LineJoin_ROUND]: 'round',
  [LineJoin.LineJoin_BEVEL]: 'bevel',
} as const

function toStyles(styles: ShapeStyle): PathStyles {
  const { strokeWidth, miterLimit, lineDashI, lineDashII, lineDashIII } = styles
  return {
    fill: toColour(styles.fill),
    stroke: toColour(styles.stroke),
    strokeWidth,
    lineCap: LINE_CAPS[styles.lineCap],
    lineJoin: LINE_JOINS[styles.lineJoin],
    miterLimit,
    lineDash: lineDashI || lineDashII ? [lineDashI, lineDashII, lineDashIII] : undefined,
  }
}

const toColour = (colour: RGBAColor | undefined) =>
  colour && ([colour.r, colour.g, colour.b, colour.a] as const)

function toBase64(bytes: Uint8Array): string {
  let text = ''
  for (let start = 0; start < bytes.length; start += SLICE)
    text += String.fromCharCode(...bytes.subarray(start, start + SLICE))
  return btoa(text)
}
