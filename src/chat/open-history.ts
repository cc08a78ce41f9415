import { isChatType, isVoiceType } from '#common/channel-kinds'
import type { EnteredRoom } from '../channels/entering/room-ports'
import { requestServices } from './chat-content-request-services'

/** Loads what a room shows first, before there is a view of it. */
export async function openHistory(room: EnteredRoom): Promise<void> {
  const { extFirstChannelId, secondChannelType } = room.permissions
  requestServices.updateCID(extFirstChannelId || room.firstChannelId, room.secondChannelId)
  if (isChatType(secondChannelType)) await requestServices.getLatestMessageList()
  if (isVoiceType(secondChannelType)) requestServices.getVoiceLatestMessageList(Date.now())
}
