import { selectMyUserData } from '../../channels/me/my-user-data'
import { MSG_TYPE } from '../../im/element-numbers'
import { getStore } from '../../store/app-store'
import type { ChatMessage } from '../input/send-message'
import type { FaceListEntry } from './sticker-services'

export type StickerKind = 'collect' | 'channel'

const KINDS = { collect: 1, channel: 2 }

/** The user's static configuration says where stickers are elements of their own. */
function travelsAsElement(firstChannelId: number): boolean {
  const { staticConfig } = selectMyUserData(getStore().getState()) ?? {}
  const { facePubStatus, faceChanList } = staticConfig ?? {}
  return (
    Number(facePubStatus) === 1 ||
    (Array.isArray(faceChanList) && faceChanList.map(Number).includes(firstChannelId))
  )
}

/** What is sent for a sticker. Fails where its picture is needed and can't be had. */
export async function toStickerMessage(
  entry: FaceListEntry,
  kind: StickerKind,
  firstChannelId: number,
): Promise<ChatMessage> {
  const { id, originalUrl: url, originalWidth: width, originalHeight: height } = entry
  const sticker = { type: KINDS[kind], id, url, width, height }
  if (travelsAsElement(firstChannelId)) {
    const payload = { index: 1, data: JSON.stringify(sticker) }
    return { type: MSG_TYPE.TIMFaceElem, payload, customData: {} }
  }
  const answer = await fetch(url)
  const picture = await answer.blob()
  if (!answer.ok || !picture.type.startsWith('image/')) throw new Error('No picture')
  const file = new File([picture], `${id}.${picture.type.slice('image/'.length)}`, {
    type: picture.type,
  })
  return {
    type: MSG_TYPE.TIMImageElem,
    payload: { file },
    customData: { subData: sticker, subType: 'face' },
  }
}
