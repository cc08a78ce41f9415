export interface Size {
  width: number
  height: number
}

export interface SizeBox {
  minWidth: number
  minHeight: number
  maxWidth: number
  maxHeight: number
}

export const commonChatStyle: SizeBox = {
  minWidth: 60,
  minHeight: 60,
  maxWidth: 434,
  maxHeight: 280,
}
export const commonVoiceStyle: SizeBox = {
  minWidth: 60,
  minHeight: 60,
  maxWidth: 300,
  maxHeight: 190,
}
export const stickerBox: SizeBox = { minWidth: 60, minHeight: 60, maxWidth: 150, maxHeight: 150 }

/** Of the picture that stands in for a broken one. */
export const COVER_SIZE: Size = { width: 544, height: 306 }

/** Wider pictures than this are limited by their width. */
const AspectRatio = 1.55

const byWidth = ({ width, height }: Size, target: number): Size => ({
  width: target,
  height: (target * height) / width,
})
const byHeight = ({ width, height }: Size, target: number): Size => ({
  width: (target * width) / height,
  height: target,
})

/** How large a picture is drawn. One side may leave the box, whose frame then cuts it off. */
export function calcImageBoxSize(size: Size, box: SizeBox = commonChatStyle): Size {
  const { width, height } = size
  const { minWidth, minHeight, maxWidth, maxHeight } = box
  if (width < minWidth && height < minHeight) {
    return width > height ? byWidth(size, minWidth) : byHeight(size, minHeight)
  }
  if (width > maxWidth && height > maxHeight) {
    return width / height > AspectRatio ? byWidth(size, maxWidth) : byHeight(size, maxHeight)
  }
  if (width > maxWidth) return byWidth(size, maxWidth)
  if (height > maxHeight) return byHeight(size, maxHeight)
  if (width < minWidth) return byWidth(size, minWidth)
  if (height < minHeight) return byHeight(size, minHeight)
  return size
}

/** Small stickers grow until one side is large enough, and none becomes too large. */
export function calcFaceSize(size: Size): Size {
  const { width, height } = size
  const { minWidth: least, maxWidth: most } = stickerBox
  const [long, short] = [Math.max(width, height), Math.min(width, height)]
  const scale = long > most ? most / long : short < least ? Math.min(most / long, least / short) : 1
  return { width: width * scale, height: height * scale }
}

/** Sizes come from the sender: what isn't a positive number counts as missing. */
export function toSize(width: unknown, height: unknown): Size | undefined {
  const size = { width: Number(width), height: Number(height) }
  const isPositive = (side: number) => side > 0 && side < Number.POSITIVE_INFINITY
  return isPositive(size.width) && isPositive(size.height) ? size : undefined
}
