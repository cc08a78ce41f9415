import { randomInt } from 'es-toolkit/math'
import type { NativeImage } from '#common/engines/im-records'
import { bigIntegerOf } from '../engine-values'
import { toWebAddress } from './web-address'

export interface ImageSource {
  uuid?: string
  md5?: string
  type?: number
  /** Bytes. */
  size?: number | string
  width?: number
  height?: number
  url?: string
}

/** One size of a picture. */
export class ImageInfo {
  readonly instanceID = `${randomInt(10_000_000)}`
  /** 0 the full size, 1 at most 198 pixels on the shorter side, 2 at most 720. */
  type: number
  uuid: string
  sizeType: number
  size: number | string
  width: number
  height: number
  /** The remote address; empty until an upload has given one. */
  imageUrl: string
  /** What to show: the remote address, or what stands in for it. */
  url: string

  constructor(position: number, source: ImageSource, substitute: string) {
    this.type = position
    this.uuid = source.md5 || source.uuid || this.instanceID
    this.sizeType = position + 1
    this.size = source.size ?? 0
    this.width = source.width ?? 0
    this.height = source.height ?? 0
    this.imageUrl = source.url ? toWebAddress(source.url) : ''
    this.url = this.imageUrl || substitute
  }

  /** Takes over what the source has; the picture shown stays. */
  update({ uuid, type, size, width, height, url }: ImageSource) {
    this.type = type || this.type
    this.uuid = uuid ?? this.uuid
    this.size = size ?? this.size
    this.width = width ?? this.width
    this.height = height ?? this.height
    this.setImageUrl(url)
  }

  /** @offered */
  setType(type: number) {
    this.type = type
  }

  /** @offered */
  setSizeType(sizeType: number) {
    this.sizeType = sizeType
  }

  /** An empty address changes nothing. */
  setImageUrl(address?: string) {
    if (address) this.imageUrl = address
  }

  /** @offered */
  getImageUrl() {
    return this.imageUrl
  }

  getCppElement(): NativeImage {
    const { uuid, type, size, width, height, imageUrl: url } = this
    return { uuid, type, size: bigIntegerOf(size), width, height, url }
  }
}
