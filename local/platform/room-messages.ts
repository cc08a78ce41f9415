import { BAD_REQUEST, Refusal } from './envelope'
import type { Platform } from './hosts'
import type { StoredMessage } from './im/chat'
import { findSubChannel, mustView, type Rights } from './rights'

/** A message with the caller's rights in its room, which he must be allowed to view. */
export function findMessage(
  { chat, state }: Platform,
  uid: number,
  subChannelId: number,
  sequence: number,
): { message: StoredMessage; rights: Rights } {
  const rights = mustView(state, uid, findSubChannel(state, subChannelId))
  const message = chat.find(subChannelId, sequence)
  if (!message) throw new Refusal(BAD_REQUEST, '该消息不存在')
  return { message, rights }
}
