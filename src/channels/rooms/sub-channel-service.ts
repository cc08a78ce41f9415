import { SubChannelBizType } from '#common/channel-kinds'
import { Service } from '../../signin/service-base'
import { firstChannelsSlice } from '../first-channels'
import type { Id } from '../me/multi-user'
import { groupSlice, type SubChannelGroup } from './groups'
import { type SecondChannelInfo, subChannelSlice } from './sub-channels'

/** A group of sub-channels as the server lists it. */
export interface ListedGroup {
  groupId: Id
  groupName?: string
  groupType?: number
  secondChannelList?: ListedSubChannel[]
}

export interface ListedSubChannel extends Partial<SecondChannelInfo> {
  secondChannelBizType?: number
}

const keyOf = (groupId: Id, firstChannelId: Id) => `${groupId}:${firstChannelId}`

/** Writes how the sub-channels of a first-level channel are laid out. */
export class SubChannelService extends Service {
  /** What `extras` say of a sub-channel holds over the list. */
  updateSubChannelInfo(
    firstChannelId: Id,
    groups: readonly ListedGroup[],
    extras: Record<string, Partial<SecondChannelInfo>> = {},
  ): void {
    const id = Number(firstChannelId)
    const listed = groups.flatMap(({ secondChannelList = [] }) => secondChannelList)
    const records = groups.map((group) => toGroup(id, group))
    const subChannels = listed.map((item) => {
      const secondChannelId = Number(item.secondChannelId ?? 0)
      return { ...item, ...extras[secondChannelId], secondChannelId }
    })
    const blackRoom = listed.findLast(
      ({ secondChannelBizType }) => secondChannelBizType === SubChannelBizType.black,
    )
    this.dispatch(groupSlice.actions.upsertManyGroups(records))
    this.dispatch(subChannelSlice.actions.upsertManySubChannel(subChannels))
    this.dispatch(
      firstChannelsSlice.actions.upsertFirstChannelInfo({
        id,
        secondChannelGroupIds: records.map(({ key }) => key),
        blackSubChannelId: blackRoom?.secondChannelId,
      }),
    )
  }

  clearLastMessageStatus(secondChannelId: Id): void {
    const id = Number(secondChannelId)
    this.dispatch(subChannelSlice.actions.lv2channelUpdateReadLastMessage(id))
  }

  toggleGroupFoldStateByID(groupId: Id, firstChannelId: Id): void {
    this.dispatch(groupSlice.actions.toggleGroupFoldState(keyOf(groupId, firstChannelId)))
  }
}

const toGroup = (firstChannelId: number, group: ListedGroup): SubChannelGroup => ({
  key: keyOf(group.groupId, firstChannelId),
  belongFirstChannelId: firstChannelId,
  id: Number(group.groupId),
  name: group.groupName ?? '',
  type: group.groupType ?? 0,
  sidList: (group.secondChannelList ?? []).map(({ secondChannelId }) =>
    Number(secondChannelId ?? 0),
  ),
})
