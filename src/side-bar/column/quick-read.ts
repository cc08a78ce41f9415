import { multiUserSlice } from '../../channels/me/multi-user'
import { selectSubChannelIdListsByType } from '../../channels/rooms/sub-channel-id-lists'
import { SubChannelListServices } from '../../channels/rooms/sub-channel-list-services'
import { selectSubChannelsOfFirstChannel } from '../../channels/rooms/sub-channel-views'
import { readPlace } from '../../channels/visit/place'
import { notify } from '../../components/ToastHost/notify'
import { TimServices } from '../../im/tim-services'
import { getSingleInstance } from '../../services/service-look-up'
import { selectLoginUserId } from '../../signin/my-user-info'
import { getStore } from '../../store/app-store'
import { sideBarDots } from '../side-bar-dots'

const toIds = (list: { secondChannelId: number }[]) =>
  list.map(({ secondChannelId }) => secondChannelId)

/** Marks everything in the open channel as read, and its counts as soon as the chat has taken it. */
export async function readWholeChannel(): Promise<void> {
  const { dispatch, getState } = getStore()
  const { firstChannelId } = readPlace()
  const state = getState()
  const rooms = selectSubChannelsOfFirstChannel(state, firstChannelId)
  const _s_pinid_list = rooms.map(({ secondChannelId }) => secondChannelId)
  sideBarDots.Point_200500J01004_Click_Dot({ _pinid: firstChannelId, _s_pinid_list })

  const lists = selectSubChannelIdListsByType(state, firstChannelId)
  const timServices = getSingleInstance(TimServices)
  // Rooms that are linked in have their chat in another channel.
  const linked = lists.chatChannelIdList.filter(
    (room) => room.firstChannelId && room.firstChannelId !== firstChannelId,
  )
  try {
    await Promise.all([
      timServices.batchMarkConversationReaded(firstChannelId),
      ...linked.map((room) => timServices.markRoomRead(room.firstChannelId, room.secondChannelId)),
    ])
  } catch {
    notify('info', '网络异常，请稍后再试')
    return
  }
  const subChannelList = getSingleInstance(SubChannelListServices)
  dispatch(
    multiUserSlice.actions.clearPostSubChannelTimeStamp({
      uid: selectLoginUserId(state),
      subChannelIds: toIds(lists.postChannelIdList),
    }),
  )
  if (lists.unJoinChatChannelIdList.length > 0) {
    subChannelList.markNotSideChatChannelUnread(toIds(lists.unJoinChatChannelIdList))
  }
  subChannelList.clearSubChannelAllAtInfo(toIds(lists.chatChannelIdList))
  subChannelList.updateClearAllHint()
  notify('success', '全部设为已读成功')
}
