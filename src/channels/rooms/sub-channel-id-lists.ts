import { isEqual } from 'es-toolkit'
import { isChatType, isPostType } from '#common/channel-kinds'
import type { RootState } from '../../start/create-store'
import { useAppSelector } from '../../store/app-hooks'
import { selectSubChannelsOfFirstChannel } from './sub-channel-views'

interface SubChannelIds {
  /** The channel that owns the room; 0 where its record names none. */
  firstChannelId: number
  secondChannelId: number
}

export interface SubChannelIdLists {
  /** Chats with something unread. */
  chatChannelIdList: SubChannelIds[]
  postChannelIdList: SubChannelIds[]
  /** Chats that the user hasn't joined. */
  unJoinChatChannelIdList: SubChannelIds[]
}

/** What has to be told to whom when everything in a channel is marked read. */
export function selectSubChannelIdListsByType(
  state: RootState,
  firstChannelId: string | number,
): SubChannelIdLists {
  const lists: SubChannelIdLists = {
    chatChannelIdList: [],
    postChannelIdList: [],
    unJoinChatChannelIdList: [],
  }
  for (const subChannel of selectSubChannelsOfFirstChannel(state, firstChannelId)) {
    const { secondChannelType, extFirstChannelId, inside } = subChannel
    const ids = {
      firstChannelId: Number(extFirstChannelId ?? 0),
      secondChannelId: Number(subChannel.secondChannelId),
    }
    if (isPostType(secondChannelType)) lists.postChannelIdList.push(ids)
    if (!isChatType(secondChannelType)) continue
    const messages = state.user.mySubChannelMsgs.entities[ids.secondChannelId]
    if (messages?.unreadCount || messages?.groupAtInfoList?.length) {
      lists.chatChannelIdList.push(ids)
    }
    if (!inside) lists.unJoinChatChannelIdList.push(ids)
  }
  return lists
}

/** @offered */
export const useSubChannelIdListsByType = (firstChannelId: string | number): SubChannelIdLists =>
  useAppSelector((state) => selectSubChannelIdListsByType(state, firstChannelId), isEqual)
