import { isListLiveType, isPostType, isVoiceType } from '#common/channel-kinds'
import { CommonServices } from '../channels/common-services'
import type { EnteredRoom } from '../channels/entering/room-ports'
import { ownerOf } from '../channels/rooms/sub-channels'
import { getSingleInstance } from '../services/service-look-up'
import { getStore } from '../store/app-store'
import { voiceContentSlice } from '../voice/voice-room'
import { requestServices } from './chat-content-request-services'

/** Loads what a room shows first, before there is a view of it. */
export async function openHistory(room: EnteredRoom): Promise<void> {
  const { secondChannelType: type } = room.permissions
  requestServices.updateCID(ownerOf(room.permissions, room.firstChannelId), room.secondChannelId)
  if (isVoiceType(type)) requestServices.getVoiceLatestMessageList(enterVoiceRoom(room))
  else if (!isPostType(type) && !isListLiveType(type)) await requestServices.getLatestMessageList()
}

/** Whoever comes back to the same room still sees what was written since he came first. */
function enterVoiceRoom({ secondChannelId }: EnteredRoom): number {
  const { dispatch, getState } = getStore()
  const last = getState().voiceContentStore
  const isBack = last.lastVoiceChannelId === secondChannelId
  const lastVoiceEnterTime = isBack
    ? last.lastVoiceEnterTime
    : getSingleInstance(CommonServices).serverNow()
  const visit = { secondChannelId, lastVoiceEnterTime }
  dispatch(voiceContentSlice.actions.setLastVoiceChannelId(visit))
  return lastVoiceEnterTime
}
