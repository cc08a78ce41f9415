import { getStore } from '../../store/app-store'
import { selectFirstChannelById } from '../first-channels'

/** The live room that a channel belongs to, and its streamer. */
export function liveRoomOf(fid: number) {
  const channel = selectFirstChannelById(getStore().getState(), fid)
  return {
    fid,
    fName: channel?.name ?? '',
    rid: channel?.channelKey ?? '',
    nickName: channel?.roomInfo?.nickName ?? '',
  }
}
