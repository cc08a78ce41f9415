import { useEffect } from 'react'
import { isChannelId } from '#common/channel-ids'
import { useService } from '../../services/service-look-up'
import { useLoginStore } from '../../signin/my-user-info'
import { answerIn } from '../../webapi/replies'
import { channelRequests } from '../channel-requests'
import { ChannelServices } from '../channel-services'
import { useCurrentChannelKey } from '../current-channel'
import { askLasting } from '../lasting-reads'
import { useCurrentVisitChannelID } from '../visit/current-visit'
import { reportLiveRoom } from './live-room-dot'
import { loadOpenChannel } from './load-open-channel'

/** Loads all about a first-level channel when it opens. */
export function useOpenChannelLoads() {
  const uid = String(useLoginStore('uid'))
  const firstChannelId = useCurrentVisitChannelID('firstChannelId')
  const channelServices = useService(ChannelServices)

  // biome-ignore lint/correctness/useExhaustiveDependencies: another user has other rights there
  useEffect(() => {
    if (!isChannelId(firstChannelId)) return
    const loadRooms = async () => answerIn(await channelServices.loadRooms(firstChannelId))
    askLasting('rooms', { firstChannelId }, loadRooms)
    loadOpenChannel(firstChannelId)
    channelServices.getSubChannelMessageUnread(firstChannelId)
  }, [uid, firstChannelId, channelServices])

  useLiveRoom(firstChannelId)
}

/** The live room that the channel belongs to, as soon as that is known. */
function useLiveRoom(firstChannelId: number) {
  const channelServices = useService(ChannelServices)
  const channelKey = useCurrentChannelKey()
  useEffect(() => {
    if (!firstChannelId || !channelKey) return
    channelRequests.getChannelRoomInfo({ firstChannelId, channelKey }).then((reply) => {
      const roomInfo = reply?.data
      if (!roomInfo?.roomName) return
      channelServices.updateFirstChannelInfo(firstChannelId, { roomInfo })
      reportLiveRoom(firstChannelId, roomInfo)
    })
  }, [firstChannelId, channelKey, channelServices])
}
