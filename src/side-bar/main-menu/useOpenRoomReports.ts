import { useEffect, useEffectEvent } from 'react'
import { pczvsub } from '../../analytics/pczvsub'
import { ChannelServices } from '../../channels/channel-services'
import { useChannelPagePv } from '../../channels/entering/page-views'
import { SubChannelListServices } from '../../channels/rooms/sub-channel-list-services'
import { ownerOf, useSecondChannelInfoByID } from '../../channels/rooms/sub-channels'
import { useCurrentVisitChannelID } from '../../channels/visit/current-visit'
import { getConversationID, getGroupID } from '../../im/ids'
import { TimServices } from '../../im/tim-services'
import { useService } from '../../services/service-look-up'
import { useLoginStore } from '../../signin/my-user-info'
import { useTitleBarState } from '../../window/title-bar'

/** The page's number in reports of who is online. */
const CLIENT_TYPE = 3

/** Tells the chat which room is open and whether its user is there, and marks it read when he comes. */
export function useOpenRoomReports() {
  const timServices = useService(TimServices)
  const channelServices = useService(ChannelServices)
  const subChannelList = useService(SubChannelListServices)
  const { firstChannelId: fid, secondChannelId: sid } = useCurrentVisitChannelID()
  const { uid, did } = useLoginStore()
  // A room that is linked in has its chat in the channel that owns it.
  const owner = ownerOf(useSecondChannelInfoByID(sid), fid)

  useChannelPagePv(({ event_id, type, ext }) => {
    const { _pinid, _url_source, _dura = '' } = ext
    const view = { event_id, type, ext: { _pinid, _url_source, _dura } }
    pczvsub({ action_code: '200500J01001', ...view }).catch(() => {})
  })

  useEffect(() => {
    if (owner && sid) subChannelList.init(owner, sid)
  }, [owner, sid, subChannelList])

  useEffect(() => {
    if (!owner || !sid) return
    const data = { groupID: getGroupID(owner), topicID: getConversationID(owner, sid, false) }
    timServices.sendUIEvent({ type: 'ENTER_CHANNEL', data })
    return () => timServices.sendUIEvent({ type: 'LEAVE_CHANNEL', data })
  }, [owner, sid, timServices])

  useEffect(() => {
    if (!fid) return
    const tell = () =>
      timServices.sendUIEvent({
        type: 'ADD_HEARTBEAT',
        data: {
          ot: Date.now(),
          fid,
          sid,
          cif: document.hidden ? 0 : 1,
          fp: '',
          uid,
          did,
          ct: CLIENT_TYPE,
        },
      })
    tell()
    document.addEventListener('visibilitychange', tell)
    return () => document.removeEventListener('visibilitychange', tell)
  }, [fid, sid, uid, did, timServices])

  const isSeen = useTitleBarState('isWindowSeen')
  const markRead = useEffectEvent(() => {
    if (fid && sid) channelServices.markSubChannelMessageRead(fid, sid)
  })
  // biome-ignore lint/correctness/useExhaustiveDependencies: whenever the user comes or goes
  useEffect(() => markRead(), [isSeen])
}
