const MIB = 1024 * 1024

interface ChoiceLimits {
  maxCount: number
  multiple: boolean
  /** Endings with their dot. */
  accept: string
  acceptDesc: string
  countDesc: string
  /** Bytes of a picture and of a video. */
  maxSize: { picture: number; video: number }
  sizeDesc: string
}

export const IMAGE_AND_VIDEO_UPLOAD_CONFIG: ChoiceLimits = {
  maxCount: 20,
  multiple: true,
  accept: '.jpg,.jpeg,.png,.gif,.mp4',
  acceptDesc: '只能发送jpg、png、gif图片和mp4文件',
  countDesc: '最多支持20张图片或视频',
  maxSize: { picture: 10 * MIB, video: 100 * MIB },
  sizeDesc: '图片最大不超过10M,视频最大不超过100M',
}

export const LOCAL_FACE_UPLOAD_CONFIG: ChoiceLimits = {
  maxCount: 1,
  multiple: false,
  accept: '.jpg,.jpeg,.png,.gif',
  acceptDesc: '只能发送jpg、png、gif图片',
  countDesc: '最多支持1张图片',
  maxSize: { picture: 50 * MIB, video: 0 },
  sizeDesc: '图片最大不超过50M',
}

const MOST_OF_A_MOVING_STICKER = 10 * MIB

/** Whether a file of this type is sent as a picture; all others are videos. */
export const isImage = (type: string) => /gif|jpg|jpeg|png|bmp|webp/.test(type)

const typesOf = (accept: string) =>
  accept.split(',').map((ending) => {
    const name = ending.slice(1)
    return `${name === 'mp4' ? 'video' : 'image'}/${name}`
  })

type Chosen = Pick<File, 'type' | 'size'>

/** Why these files can't be sent; empty for those that can. */
export function findFault(files: readonly Chosen[], limits: ChoiceLimits): string {
  const types = typesOf(limits.accept)
  if (files.some(({ type }) => !types.includes(type))) return limits.acceptDesc
  if (files.length === 0) return '请先选择文件'
  if (files.length > limits.maxCount) return limits.countDesc
  const { picture, video } = limits.maxSize
  const isTooLarge = ({ type, size }: Chosen) => size > (isImage(type) ? picture : video)
  return files.some(isTooLarge) ? limits.sizeDesc : ''
}

/** The same for a sticker. Those that move stay as they are, so they have to be smaller. */
export function findStickerFault(files: readonly Chosen[]): string {
  const isLargeGif = ({ type, size }: Chosen) =>
    type === 'image/gif' && size > MOST_OF_A_MOVING_STICKER
  if (files.length === 1 && files.some(isLargeGif)) return '图片最大不超过10M'
  return findFault(files, LOCAL_FACE_UPLOAD_CONFIG)
}

const PASTED = [
  { types: ['mp4'], maxSize: 100 * MIB, acceptDesc: '只支持mp4，最大不超过100M' },
  {
    types: ['jpg', 'jpeg', 'png', 'gif'],
    maxSize: 10 * MIB,
    acceptDesc: '只支持jpg、png、gif图片，最大不超过10M',
  },
]

/** What is wrong with a pasted file, or nothing where such files aren't for a chat at all. */
export function checkPasted({ type, size }: Chosen): { error: string } | undefined {
  const kind = PASTED.find(({ types }) => types.includes(type.slice(type.lastIndexOf('/') + 1)))
  return kind && { error: size > kind.maxSize ? kind.acceptDesc : '' }
}
