/*
 * Gives lin and the board game channel their stickers, then writes ten posts of pictures, stickers
 * and a video into the snapshot room, a minute apart from two days ago. Sizes come from the media
 * files through describePicture, which throws on an unknown name, so a renamed file stops the seed
 * at once.
 */
import { ZVIMElemType } from '#common/engines/im-records'
import { type Community, DAY, MINUTE } from './community'
import { describePicture, pictureElement, pictureUrl, videoElement } from './media'
import { lin, xia } from './people'

const snapshots = 7200001
const boardGames = 6100001

const sticker = (name: string) => {
  const { width, height } = describePicture(`sticker-${name}.png`)
  return { picture: `sticker-${name}.png`, width, height }
}

/** Pictures, stickers and a video of every kind that chats show. */
export function photos(community: Community): void {
  const { channelStickers, collectedStickers } = community.state
  collectedStickers[lin] = [
    { id: 101, ...sticker('smile') },
    { id: 102, ...sticker('sleep') },
  ]
  channelStickers[boardGames] = [
    { id: 201, ...sticker('win') },
    { id: 202, ...sticker('wow') },
  ]

  // Splits the file name from the size, because the face carries a full address instead. Its id
  // 202 is that of the same sticker in the channel's list above.
  const { picture, ...size } = sticker('wow')
  const face = { type: 2, id: 202, url: pictureUrl(picture), ...size }
  const faceElement = {
    elemType: ZVIMElemType.ZVIM_ELEM_TYPE_FACE,
    index: 1,
    data: JSON.stringify(face),
  }
  // Described by hand, as describePicture would throw for a name that has no file.
  const broken = { url: pictureUrl('gone.png'), width: 544, height: 306 }
  // The same sticker is sent twice, once as a face element and once as a picture that its custom
  // data marks as a face.
  const posts: [uid: number, element: object, customData?: object][] = [
    [xia, pictureElement(describePicture('dusk.jpg'))],
    [xia, pictureElement(describePicture('lake.jpg'))],
    [lin, pictureElement(describePicture('leaf.png'))],
    [xia, pictureElement(describePicture('stairs.jpg'))],
    [lin, pictureElement(describePicture('tower.jpg'))],
    [xia, pictureElement(describePicture('dice.gif'))],
    [xia, pictureElement(broken)],
    [lin, faceElement],
    [xia, pictureElement(face), { subType: 'face', subData: face }],
    [xia, videoElement('sailing.mp4', 'sailing.jpg')],
  ]
  // The cast turns off type checks for the elements, so a wrong field in a post shows up only at
  // run time.
  community.write(
    snapshots,
    ...posts.map(([uid, element, customData], index) => ({
      uid,
      time: community.now - 2 * DAY + index * MINUTE,
      elements: [element as never],
      cloudCustomData: customData ? JSON.stringify(customData) : '',
    })),
  )
}
