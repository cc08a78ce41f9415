/*
 * Keeps the stickers that each user has collected and lists them beside those of his channels. A
 * sticker holds only the id and size of its picture; the bytes are kept by `pictures`, and
 * addresses are made when a list is answered. An upload may be a file, a known sticker or the
 * address of a picture, and all three end in `collectSticker`, which puts the result first in the
 * user's list.
 */
import * as v from 'valibot'
import { signedInCaller } from '../callers'
import { BAD_REQUEST, Refusal, success } from '../envelope'
import { Id } from '../field-types'
import { checkFields } from '../fields'
import type { Addresses, Feature } from '../hosts'
import type { State, Sticker } from '../state'
import { pictureAddress, readPictureId } from './pictures'

const Deletion = v.object({ faceId: Id })
/** A file of the user's own, or a sticker or picture that he has seen in a chat. */
const Collection = v.union([
  v.object({ file: v.instance(Blob) }),
  v.object({ faceId: Id }),
  v.object({ url: v.string() }),
])
const Audit = v.object({ firstChannelId: Id, secondChannelId: Id, msgId: v.string() })

const MOST_STICKERS = 200

/** Puts it before the others. One that is there already only moves. */
function collectSticker(state: State, uid: number, sticker: Omit<Sticker, 'id'>): void {
  const own = state.collectedStickers[uid] ?? []
  // Compared by picture and not by id, as the same picture gets a new id each time it is
  // collected.
  const others = own.filter(({ picture }) => picture !== sticker.picture)
  // The picture itself is not counted. With 200 stickers, one that is among them leaves 199 others
  // and may move to the front, while a new one leaves 200 and is refused.
  if (others.length >= MOST_STICKERS) throw new Refusal(BAD_REQUEST, '表情数量已达上限')
  // One more than the highest id in the collections of all users: 3 and 8 give 9. The 0 makes the
  // first id 1, since Math.max of nothing is -Infinity.
  const id =
    1 +
    Math.max(
      0,
      ...Object.values(state.collectedStickers).flatMap((list) => list.map((each) => each.id)),
    )
  state.collectedStickers[uid] = [{ id, ...sticker }, ...others]
}

/** The platform fetches nothing from elsewhere. */
const toFace =
  (addresses: Addresses) =>
  ({ id, picture, width, height }: Sticker) => {
    const originalUrl = pictureAddress(addresses, picture)
    return {
      id,
      originalUrl,
      originalWidth: width,
      originalHeight: height,
      thumbUrl: `${originalUrl}/rs198`,
    }
  }

export const stickers: Feature = {
  pc(host, { addresses, pictures, state }) {
    host.get('/japi/channel/pc/face/list', (request) => {
      const uid = signedInCaller(state, request)
      // Leaves out channels that the user is not a member of and those without stickers.
      const channels = Object.values(state.firstChannels).filter(
        ({ id }) => state.members[id]?.[uid] && state.channelStickers[id]?.length,
      )
      return success({
        userFace: { userFaceList: (state.collectedStickers[uid] ?? []).map(toFace(addresses)) },
        channelFace: channels.map(({ id, name, avatar }) => ({
          firstChannelId: id,
          channelName: name,
          headUrl: pictureAddress(addresses, avatar),
          channelFaceList: (state.channelStickers[id] ?? []).map(toFace(addresses)),
        })),
      })
    })

    host.post('/japi/channel/pc/face/delete', (request) => {
      const uid = signedInCaller(state, request)
      const { faceId } = checkFields(Deletion, request.body)
      const own = state.collectedStickers[uid] ?? []
      // Looks only among the user's own, so a channel's sticker counts as missing here.
      if (!own.some(({ id }) => id === faceId)) throw new Refusal(BAD_REQUEST, '表情不存在')
      state.collectedStickers[uid] = own.filter(({ id }) => id !== faceId)
      return success()
    })

    host.post('/japi/channel/pc/common/upload/uploadFace', async (request) => {
      const uid = signedInCaller(state, request)
      const wanted = checkFields(Collection, request.body)
      // The union keeps only the fields of the form that matched, so the presence of a key tells
      // which one was sent.
      if ('faceId' in wanted) {
        // Everyone's collections come first, then the channels' stickers. flatMap leaves a list of
        // lists, which `flat` opens on the next line.
        const lists = [state.collectedStickers, state.channelStickers].flatMap(Object.values)
        const seen = lists.flat().find(({ id }: Sticker) => id === wanted.faceId)
        if (!seen) throw new Refusal(BAD_REQUEST, '表情不存在')
        // The old id is dropped because collectSticker gives the copy its own.
        const { id: _, ...sticker } = seen
        collectSticker(state, uid, sticker)
        return success()
      }
      const bytes =
        'file' in wanted
          ? Buffer.from(await wanted.file.arrayBuffer())
          : await pictures.read(readPictureId(wanted.url, addresses))
      // Adding the bytes again also gives the width and height, which an address does not carry.
      // Missing bytes and a picture that was not accepted meet the same refusal below.
      const picture = bytes && pictures.add(bytes)
      if (!picture) throw new Refusal(BAD_REQUEST, '图片格式不支持')
      const { id, width, height } = picture
      collectSticker(state, uid, { picture: id, width, height })
      return success()
    })

    // The platform looks at pictures and videos on its own time.
    host.post('/japi/channel/pc/audit/seq', (request) => {
      // Called only for its refusal of callers who are not signed in.
      signedInCaller(state, request)
      checkFields(Audit, request.body)
      return success()
    })
  },
}
