import { TYPES } from '#common/im/types'
import { parseJson } from '../../text/json'
import type { ChatListMessage } from '../chat-list-message'
import { readCustomData } from '../custom-data'

interface Sticker {
  id?: number | string
  url?: string
  width?: number
  height?: number
}

/** Stickers travel as elements of their own, or as pictures that say what they are. */
export function readSticker(message: ChatListMessage): Sticker {
  const data =
    message.type === TYPES.MSG_FACE
      ? parseJson(message.payload?.data)
      : readCustomData(message).subData
  return (data ?? {}) as Sticker
}
