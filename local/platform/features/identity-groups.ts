/*
 * Serves the settings of a channel's identity groups: listing, creating, editing, ordering and
 * deleting them. Reading needs a signed-in caller, whereas every route that writes calls
 * mustManage before it changes anything. Deleting and the edits of a group's look, attributes,
 * rooms and tag go through change, which finds the group, lets a callback alter it and then
 * notifies the channel. Creating, moving and the mention setting have routes of their own, as they
 * start without a group or may touch several at once.
 */
import * as v from 'valibot'
import { EnumBizType } from '#common/biz-types'
import { IDENTITY_GROUP_CREATE_TYPE, RoleGroupType } from '#common/identity-groups'
import { signedInCaller } from '../callers'
import { BAD_REQUEST, Refusal, success } from '../envelope'
import { Id, listOf, Switch } from '../field-types'
import { checkFields } from '../fields'
import type { Feature } from '../hosts'
import { describeGroup, describeSubChannelAdmins, listGroups } from '../identity-group-records'
import { addGroup, findGroup, groupsOf, highestFirst, isOfFans, uidsOf } from '../identity-groups'
import { mustManage } from '../rights'
import type { IdentityGroup } from '../state'
import { mustBePublishable } from './text-screening'

const { NORMAL_CREATE, FANS_CREATE } = IDENTITY_GROUP_CREATE_TYPE
const PATH = '/japi/channel/pc/identityGroup'
const LONGEST_NAME = 24
const LONGEST_TAG = 5

/** As it was typed. Only what goes out is escaped. */
const Name = v.pipe(v.string(), v.trim(), v.nonEmpty())
const FansAttributes = listOf(v.object({ fansAttributeType: v.number(), value: v.number() }))
/**
 * Ids may come as 12 or as "12"; both end up as the number 12.
 */
const Ids = listOf(v.pipe(v.union([v.number(), v.string()]), v.transform(Number)))

const Channel = v.object({ firstChannelId: Id })
const Group = v.object({ ...Channel.entries, identityGroupId: Id })
const NewGroup = v.object({
  ...Channel.entries,
  name: Name,
  color: v.optional(v.string(), '#8a93a6'),
  type: v.pipe(Id, v.picklist([NORMAL_CREATE, FANS_CREATE])),
  showTagName: v.optional(Switch, '0'),
  fansAttributeTypes: FansAttributes,
  hashUidList: listOf(v.string()),
  viewedSecondChannelIdList: Ids,
  voicedSecondChannelIdList: Ids,
})
const Look = v.object({ ...Group.entries, name: Name, color: v.string() })
const Fans = v.object({ ...Group.entries, fansAttributeTypes: FansAttributes })
const Viewed = v.object({ ...Group.entries, viewedSecondChannelIdList: Ids })
const Voiced = v.object({ ...Group.entries, voicedSecondChannelIdList: Ids })
const Tag = v.object({
  ...Group.entries,
  tagName: v.optional(v.string()),
  showTagName: v.optional(Switch),
})
/** Without a group's id the administrators of all sub-channels are meant. */
const GroupOrAdmins = v.object({
  ...Channel.entries,
  identityGroupId: v.optional(v.union([v.literal(''), Id]), ''),
})
/** A custom group with those above and below it from now on, 0 at the ends. */
const Move = v.object({
  ...Channel.entries,
  currentDiyGid: Id,
  preDiyGid: Id,
  nextDiyGid: Id,
  type: Id,
})
const MOVED = { toTop: 1, between: 2, toEnd: 3 }
const Mention = v.object({ ...GroupOrAdmins.entries, onlyManageAtStatus: Switch })

export const identityGroups: Feature = {
  pc(host, { chat, state }) {
    host.get('/japi/channel/pc/v3/identityGroup/manage', (request) => {
      const { firstChannelId } = checkFields(Channel, request.query)
      return success(listGroups(state, firstChannelId, signedInCaller(state, request)))
    })

    host.get(`${PATH}/manage/detail`, (request) => {
      signedInCaller(state, request)
      const { firstChannelId, identityGroupId } = checkFields(GroupOrAdmins, request.query)
      if (!identityGroupId) return success(describeSubChannelAdmins(state, firstChannelId))
      return success(describeGroup(state, findGroup(state, { firstChannelId, identityGroupId })))
    })

    host.post(`${PATH}/add`, (request) => {
      const fields = checkFields(NewGroup, request.body)
      const { firstChannelId, name, color } = fields
      mustManage(state, request, firstChannelId)
      mustBePublishable(name, '身份组名称', LONGEST_NAME)
      // The request's type ends up in createType. The group's own type is GROUP_TYPE_DIY whatever
      // was sent, which is what lets it be renamed, moved and deleted later.
      const group = addGroup(state, {
        firstChannelId,
        name,
        color,
        type: RoleGroupType.GROUP_TYPE_DIY,
        createType: fields.type,
        showsTag: fields.showTagName,
        fansAttributes: fields.fansAttributeTypes,
        memberUids: uidsOf(state, firstChannelId, fields.hashUidList),
        viewedSubChannelIds: fields.viewedSecondChannelIdList,
        voicedSubChannelIds: fields.voicedSecondChannelIdList,
      })
      chat.notify({ firstChannelId }, EnumBizType.IdentityModified, { firstChannelId })
      return success(group.id)
    })

    /** Changes a group for somebody who may. */
    const change = <Fields extends v.InferOutput<typeof Group>>(
      path: string,
      schema: v.GenericSchema<unknown, Fields>,
      apply: (group: IdentityGroup, fields: Fields) => void,
      notice: number = EnumBizType.IdentityModified,
    ) =>
      host.post(`${PATH}/${path}`, (request) => {
        const fields = checkFields(schema, request.body)
        const { firstChannelId } = fields
        mustManage(state, request, firstChannelId)
        // The callback comes before the notice, so a client that asks again on hearing it gets the
        // new state, and a refused change is not announced.
        apply(findGroup(state, fields), fields)
        chat.notify({ firstChannelId }, notice, { firstChannelId })
        return success()
      })

    // Only custom groups can go. The check sits here because change itself asks about the caller,
    // not about the kind of group.
    const remove = ({ id, type }: IdentityGroup) => {
      if (type !== RoleGroupType.GROUP_TYPE_DIY) throw new Refusal(BAD_REQUEST, '不能删除该身份组')
      delete state.identityGroups[id]
    }
    change('delete', Group, remove, EnumBizType.IdentityDeled)
    change('edit/basicInfo', Look, (group, { name, color }) => {
      // Checked before anything is assigned, so a refused name leaves the colour alone as well.
      // That holds for groups of other types too, although their name is then ignored and only the
      // colour changes.
      mustBePublishable(name, '身份组名称', LONGEST_NAME)
      group.color = color
      if (group.type === RoleGroupType.GROUP_TYPE_DIY) group.name = name
    })
    change('edit/diy', Fans, (group, { fansAttributeTypes }) => {
      if (!isOfFans(group)) {
        throw new Refusal(BAD_REQUEST, '该身份组的成员由管理者添加')
      }
      group.fansAttributes = fansAttributeTypes
    })
    change('edit/view', Viewed, (group, { viewedSecondChannelIdList }) => {
      group.viewedSubChannelIds = viewedSecondChannelIdList
    })
    change('edit/voice', Voiced, (group, { voicedSecondChannelIdList }) => {
      group.voicedSubChannelIds = voicedSecondChannelIdList
    })
    change('setShowTag', Tag, (group, { tagName, showTagName }) => {
      // Spreading counts code points, so an emoji outside the basic plane counts once, where
      // length would count it twice.
      if (tagName && [...tagName].length > LONGEST_TAG) {
        throw new Refusal(BAD_REQUEST, `标签最多${LONGEST_TAG}个字符`)
      }
      // Fields left out of the request keep their value. An empty tagName is not undefined, so it
      // does replace the old tag.
      group.tagName = tagName ?? group.tagName
      group.showsTag = showTagName ?? group.showsTag
    })

    host.post(`${PATH}/edit/index`, (request) => {
      const fields = checkFields(Move, request.body)
      const { firstChannelId, currentDiyGid, preDiyGid, nextDiyGid } = fields
      mustManage(state, request, firstChannelId)
      const groups = highestFirst(groupsOf(state, firstChannelId)).filter(
        ({ type }) => type === RoleGroupType.GROUP_TYPE_DIY,
      )
      const moved = groups.find(({ id }) => id === currentDiyGid)
      const others = groups.filter((group) => group !== moved)
      // The place is an index in the list without the moved group. With others 5, 6 and preDiyGid
      // 5 it is 1 + 0 = 1. An unknown preDiyGid gives 1 - 1 = 0, which isKnown tells apart from a
      // real move to the top.
      const place = preDiyGid === 0 ? 0 : 1 + others.findIndex(({ id }) => id === preDiyGid)
      const isKnown = preDiyGid === 0 || place > 0
      const type = preDiyGid === 0 ? MOVED.toTop : nextDiyGid === 0 ? MOVED.toEnd : MOVED.between
      // The client names both neighbours, so a list that changed meanwhile is noticed. Moving 7
      // between 5 and 6 needs others[1] to be 6 and type to be 2. At the end others[place] is
      // undefined and counts as 0, which is what nextDiyGid must be there.
      if (!moved || !isKnown || (others[place]?.id ?? 0) !== nextDiyGid || fields.type !== type) {
        throw new Refusal(BAD_REQUEST, '身份组已变更，请重试')
      }
      // Ranks are given out anew from 0 with the moved group in its place: 5, 7, 6 get 0, 1, 2.
      // Groups that aren't custom keep theirs.
      others.toSpliced(place, 0, moved).forEach((group, index) => {
        group.rank = index
      })
      chat.notify({ firstChannelId }, EnumBizType.IdentityModified, { firstChannelId })
      return success()
    })

    host.post(`${PATH}/setIdentityOnlyManageAt`, (request) => {
      const fields = checkFields(Mention, request.body)
      const { firstChannelId, identityGroupId, onlyManageAtStatus } = fields
      mustManage(state, request, firstChannelId)
      // Without a group id the setting goes to each group of the channel that belongs to a
      // sub-channel, and to all of them alike.
      const groups = identityGroupId
        ? [findGroup(state, { firstChannelId, identityGroupId })]
        : groupsOf(state, firstChannelId).filter(({ subChannelId }) => subChannelId)
      for (const group of groups) group.isMentionedByManagersOnly = onlyManageAtStatus
      chat.notify({ firstChannelId }, EnumBizType.IdentityModified, { firstChannelId })
      return success()
    })
  },
}
