import { BRAND } from './Brand'
import { CommonCard } from './CommonCard'
import type { CardProps } from './LinkCards'
import { VideoLink } from './VideoLink'

const VIDEO_POST = 3

/** A post of the forum. */
export function VeboLink({ details, ID }: CardProps) {
  if (Number(details.postType) === VIDEO_POST) {
    const { vodHashId: hashId, vodCover: videoPic } = details
    return <VideoLink details={{ ...details, hashId, videoPic }} ID={ID} />
  }
  return <CommonCard details={{ ...details, ...BRAND, picUrl: details.thumbUrl }} />
}
