import { TYPES } from '#common/im/types'
import { MOST_PIXELS } from '../components/ForeignPicture/ForeignPicture'
import { TimServices } from '../im/tim-services'
import type { ChatListMessage } from '../messages/chat-list-message'
import { isSticker } from '../messages/custom-data'
import type { ImagePreview, PreviewPicture } from '../messages/image-preview'
import { ImagePreviewServices } from '../messages/viewer/image-preview-services'
import { getSingleInstance } from '../services/service-look-up'
import { chatMessageService } from './chat-message-service'

const isPicture = (message: ChatListMessage) =>
  message.type === TYPES.MSG_IMAGE && !isSticker(message)

export function toPreviewPicture({ ID: key, payload }: ChatListMessage): PreviewPicture {
  const sizes = payload?.imageInfoArray ?? []
  const [full, small, medium] = [0, 1, 2].map((type) => sizes.find((each) => each.type === type))
  const src = full?.url || small?.url || ''
  const isHuge = Number(full?.width) * Number(full?.height) > MOST_PIXELS
  return {
    key,
    src,
    ...(full?.uuid && { name: full.uuid }),
    ...(isHuge && medium?.url && { reducedSrc: medium.url }),
  }
}

/** The pictures among these messages, beginning with the one of this id. */
export function previewOf(
  messages: readonly ChatListMessage[],
  id: string,
): Omit<ImagePreview, 'visible'> {
  const pictures = messages.filter(isPicture)
  const index = pictures.findIndex(({ ID }) => ID === id)
  return {
    dataSource: pictures.map(toPreviewPicture),
    photoIndex: Math.max(index, 0),
    customBannerRight: ['leftTurn', 'rightTurn', 'download', 'close'],
  }
}

/** Opens the viewer with the pictures of the open room. */
export function showImagePreview(id: string): void {
  const shown = chatMessageService.getData().messageList.filter(({ isRevoked }) => !isRevoked)
  getSingleInstance(ImagePreviewServices).showImagePreview(previewOf(shown, id))
}

/** Keeps the open viewer in step with the room: pictures are revoked, and own ones uploaded. */
export function followPictures(): () => void {
  const previews = getSingleInstance(ImagePreviewServices)
  const subscription = chatMessageService.steps$.subscribe(({ rows }) => {
    if (!previews.getStore().visible) return
    for (const row of rows) {
      if (!row.isRevoked && isPicture(row)) previews.replacePicture(toPreviewPicture(row))
    }
  })
  // Those among the pins may be older than the list, or revoked already and looked at all the same.
  const revocations = getSingleInstance(TimServices).getObservable('rmgs')
  subscription.add(
    revocations.subscribe((records) => {
      // The list shows what its user has just sent under the id of the draft.
      const { ownIds } = chatMessageService.room
      for (const id of records.map(({ ID }) => String(ID))) {
        previews.revokedIImage(id)
        previews.revokedIImage(ownIds[id] ?? id)
      }
    }),
  )
  return () => subscription.unsubscribe()
}
