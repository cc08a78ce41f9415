import { TYPES } from '#common/im/types'
import type { ImMessage } from '../../im/im-records'
import { isSticker } from '../../messages/custom-data'
import { readSticker } from '../../messages/media/sticker'
import { userHttp } from '../../webapi/http'

const PICTURE = 1
const VIDEO = 2

function describe(message: ImMessage): object | undefined {
  const { type, payload } = message
  if (isSticker(message)) {
    const { url = '' } = readSticker(message)
    return { smallImgUrl: url, mediumImgUrl: url, imgUrl: url, type: PICTURE }
  }
  if (type === TYPES.MSG_IMAGE) {
    const sizes = payload?.imageInfoArray?.map(({ imageUrl }) => imageUrl) ?? []
    const [smallImgUrl = '', mediumImgUrl = '', imgUrl = ''] = sizes
    return { smallImgUrl, mediumImgUrl, imgUrl, type: PICTURE }
  }
  if (type !== TYPES.MSG_VIDEO) return undefined
  return { videoUrl: payload?.videoUrl, smallImgUrl: payload?.thumbUrl, type: VIDEO }
}

/** Asks the platform to look at what was sent, unless it was a text. */
export function auditMedia(
  firstChannelId: number,
  secondChannelId: number,
  message: ImMessage,
): void {
  const media = describe(message)
  if (!media) return
  const place = { firstChannelId, secondChannelId, msgId: message.ID, seqId: message.sequence }
  // It looks at every message by itself sooner or later.
  userHttp.post('/japi/channel/pc/audit/seq', { ...place, ...media }).catch(() => {})
}
