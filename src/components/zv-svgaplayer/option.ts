import type { VideoEntity } from './video-entity'

/** A number, or text with one; anything else counts as 0. */
type Numeric = number | string | undefined

interface TextLook {
  size?: number
  bold?: boolean
  family?: string
  color?: string
  shadowBlur?: number
  shadowColor?: string
  shadowOffsetX?: number
  shadowOffsetY?: number
}

export interface TextContent extends TextLook {
  type?: 0
  offset?: { x?: Numeric; y?: Numeric }
  isCenter?: boolean
  /** What stands outside the layer isn't drawn. */
  isCut?: boolean
  /** Their own looks win over the common one. */
  child?: readonly (TextLook & { value: string })[]
}

export interface PictureContent {
  type: 1
  child?: readonly {
    /** The picture's address. */
    value: string
    /** Without them it is as large as the layer. */
    width?: number
    height?: number
    offset?: { x?: Numeric; y?: Numeric }
    isRound?: boolean
  }[]
}

/** What the caller has drawn on layers, by their image keys. */
export type DynamicContent = Readonly<Record<string, TextContent | PictureContent | undefined>>

/** How an animation is played. */
export class Option {
  fillMode: 'Forward' | 'Backward' = 'Forward'
  /** 0 plays 100 rounds and keeps the last frame. */
  loops = 0
  contentMode: 'Fill' | 'AspectFit' | 'AspectFill' = 'AspectFit'
  /** Keeps these options with the loaded animation for later plays of the address. */
  useCache = false
  autoPlay = true
  declare clearsAfterStop?: boolean
  declare content?: DynamicContent
  /** An animation that is loaded already. */
  declare videoItem?: VideoEntity
  declare onInit?: () => void
  declare onError?: (error: unknown) => void
  declare onProcess?: (frame: number, lastFrame: number) => void
  declare onFinished?: () => void
}

export const defaultOption: Readonly<Option> = new Option()
