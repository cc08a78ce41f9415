/*
 * Lets managers add, change and delete the groups that hold a channel's rooms. Each handler checks
 * the fields, then the caller's right to manage the channel, then the group or its name, and only
 * after that changes the shared state. The notice to the channel goes out last, so that clients
 * who ask again on receiving it find the change made.
 */
import { without } from 'es-toolkit'
import * as v from 'valibot'
import { EnumBizType } from '#common/biz-types'
import { SubChannelGroupType } from '#common/channel-kinds'
import { addSubChannelGroup, ungroupedIn } from '../channel-layout'
import { BAD_REQUEST, Refusal, success } from '../envelope'
import { Id } from '../field-types'
import { checkFields } from '../fields'
import type { Feature } from '../hosts'
import { findFirstChannel, mustManage } from '../rights'
import { findGroup } from '../sub-channel-settings'
import { mustBePublishable } from './text-screening'

const PATH = '/japi/channel/pc/group'
const LONGEST_NAME = 24

const { normal, archive } = SubChannelGroupType
/**
 * A missing groupType is replaced before it is parsed, so the default is a string that passes
 * through Id and the picklist like a sent one.
 */
const NewGroup = v.object({
  firstChannelId: Id,
  groupName: v.pipe(v.string(), v.trim()),
  groupType: v.optional(v.pipe(Id, v.picklist([normal, archive])), String(normal)),
})
const Place = v.object({ firstChannelId: Id, groupId: Id })
/**
 * The default of groupType holds here too: an edit without it makes the group a normal one.
 */
const Change = v.object({ ...NewGroup.entries, ...Place.entries })

/** Managers put the rooms of their channel into groups. */
export const roomGroups: Feature = {
  pc(host, { chat, state }) {
    host.post(`${PATH}/add`, (request) => {
      const { firstChannelId, groupName, groupType } = checkFields(NewGroup, request.body)
      mustManage(state, request, firstChannelId)
      mustBeName(groupName)
      const channel = findFirstChannel(state, firstChannelId)
      const { id: groupId } = addSubChannelGroup(state, channel, groupName, groupType)
      chat.notify({ firstChannelId }, EnumBizType.GroupAdd, { firstChannelId, groupId })
      return success(groupId)
    })

    host.post(`${PATH}/edit`, (request) => {
      const { firstChannelId, groupId, ...change } = checkFields(Change, request.body)
      mustManage(state, request, firstChannelId)
      mustBeName(change.groupName)
      const group = findNamed(firstChannelId, groupId)
      // Writes onto the object that findNamed returned, so this counts on that object being the
      // one held in the state.
      Object.assign(group, { name: change.groupName, type: change.groupType })
      chat.notify({ firstChannelId }, EnumBizType.GroupModified, { firstChannelId, groupId })
      return success()
    })

    // Its rooms stay in the channel.
    host.post(`${PATH}/delete`, (request) => {
      const { firstChannelId, groupId } = checkFields(Place, request.body)
      mustManage(state, request, firstChannelId)
      const group = findNamed(firstChannelId, groupId)
      const channel = findFirstChannel(state, firstChannelId)
      // The rooms go behind those that are ungrouped already: [1, 2] and a group of [3, 4] make
      // [1, 2, 3, 4].
      ungroupedIn(state, channel).subChannelIds.push(...group.subChannelIds)
      channel.groupIds = without(channel.groupIds, groupId)
      delete state.groups[groupId]
      chat.notify({ firstChannelId }, EnumBizType.GroupDel, { firstChannelId, groupId })
      return success()
    })

    function findNamed(firstChannelId: number, groupId: number) {
      // Number 0 means the rooms without a group. findGroup is also used with 0 when rooms are
      // added, so the refusal to rename or delete it has to be made here.
      if (groupId === 0) throw new Refusal(BAD_REQUEST, '分组不存在')
      return findGroup(state, firstChannelId, groupId)
    }
  },
}

function mustBeName(name: string): void {
  // The name arrives trimmed, so one of spaces alone is refused here as empty.
  if (!name) throw new Refusal(BAD_REQUEST, '分组名称不能为空')
  mustBePublishable(name, '分组名称', LONGEST_NAME)
}
