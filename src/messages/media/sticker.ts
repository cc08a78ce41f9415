import * as v from 'valibot'
import { TYPES } from '#common/im/types'
import { parseJson } from '../../text/json'
import { either, number, optional, text } from '../../values/foreign'
import type { ChatListMessage } from '../chat-list-message'
import { readCustomData } from '../custom-data'

const Sticker = v.fallback(
  v.object({
    id: optional(either),
    url: optional(text),
    width: optional(number),
    height: optional(number),
  }),
  {},
)

/** Stickers travel as elements of their own, or as pictures that say what they are. */
export function readSticker(
  message: Pick<ChatListMessage, 'type' | 'payload' | 'cloudCustomData'>,
) {
  const data =
    message.type === TYPES.MSG_FACE
      ? parseJson(message.payload?.data)
      : readCustomData(message).subData
  return v.parse(Sticker, data)
}
