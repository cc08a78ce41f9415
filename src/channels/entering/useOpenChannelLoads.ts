import { useEffect, useEffectEvent, useState } from 'react'
import { isChannelId } from '#common/channel-ids'
import { useService } from '../../services/service-look-up'
import { useLoginStore } from '../../signin/my-user-info'
import { useRetries } from '../../timing/useRetries'
import { answerIn } from '../../webapi/replies'
import { channelRequests } from '../channel-requests'
import { ChannelServices } from '../channel-services'
import { useCurrentChannelKey } from '../current-channel'
import { PermissionServices } from '../me/permission-services'
import { UserServices } from '../user-services'
import { useCurrentVisitChannelID } from './current-visit'
import { reportLiveRoom } from './live-room-dot'

/** Loads all about a first-level channel when it opens. */
export function useOpenChannelLoads() {
  const uid = String(useLoginStore('uid'))
  const firstChannelId = useCurrentVisitChannelID('firstChannelId')
  const channelServices = useService(ChannelServices)
  const permissionServices = useService(PermissionServices)
  const userServices = useService(UserServices)
  const [hasFailed, setFailed] = useState(false)

  async function load(fid = firstChannelId) {
    const [rooms, channel, hasRights, hasGroups] = await Promise.all([
      channelServices.loadRooms(fid),
      channelServices.getLv1ChannelInfo(fid),
      permissionServices.setLv1PermissionData(fid),
      channelServices.getLv1IdentityGroupAll(fid, true),
      userServices.getUserChannelInfo(fid),
      channelServices.getSubChannelMessageUnread(fid),
    ])
    // Only silence is worth another try.
    return answerIn(rooms) !== undefined && channel !== undefined && hasRights && hasGroups
  }
  const loadOpen = useEffectEvent(load)
  // biome-ignore lint/correctness/useExhaustiveDependencies: another user has other rights there
  useEffect(() => {
    setFailed(false)
    if (!isChannelId(firstChannelId)) return
    let isOpen = true
    loadOpen(firstChannelId).then((isAnswered) => {
      if (isOpen) setFailed(!isAnswered)
    })
    return () => {
      isOpen = false
    }
  }, [uid, firstChannelId])
  useRetries(hasFailed, async () => {
    if (await load()) setFailed(false)
  })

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
