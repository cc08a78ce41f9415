/*
 * Serves the lists of a channel's members who are in or outside of an identity group, and changes
 * who is in it. The loop registers a search and a paged list for each of two finders, inGroup and
 * notInGroup, so both answer in the same form. Changes share one path: change checks the caller,
 * the group and the listed people, then hands over to the add or remove callback. The black group
 * goes through bans, while the others keep their people in memberUids, which choose replaces
 * before it tells those concerned.
 */
import { difference, union } from 'es-toolkit'
import * as v from 'valibot'
import { EnumBizType } from '#common/biz-types'
import { RoleGroupType } from '#common/identity-groups'
import { ban, endBan, OTHER_REASON } from '../bans'
import { signedInCaller } from '../callers'
import { BAD_REQUEST, NOT_ALLOWED, Refusal, success } from '../envelope'
import { Id, listOf } from '../field-types'
import { checkFields } from '../fields'
import type { Feature } from '../hosts'
import { findGroup, isFilledByHand, membersOf, uidsOf } from '../identity-groups'
import { describeInList, searchMembers } from '../member-records'
import { findFirstChannel, looksAfter, mustLookAfter, mustManage } from '../rights'
import type { IdentityGroup } from '../state'

const { GROUP_TYPE_ADMIN: admin, GROUP_TYPE_BLACK: black } = RoleGroupType
const forGood = { reason: OTHER_REASON, seconds: 0 }
/** What changes somebody's standing is for those who look after him. */
const isForLower = ({ type }: IdentityGroup) => type === admin || type === black
const PATH = '/japi/channel/pc/user/search/identityGroup'

const Group = v.object({ firstChannelId: Id, identityGroupId: Id })
const Search = v.object({ ...Group.entries, nickname: v.pipe(v.string(), v.trim()) })
const Page = v.object({ ...Group.entries, current: Id, size: Id })
const Members = v.object({ ...Group.entries, memberList: listOf(v.string()) })

/** Members of a first-level channel inside and outside of its identity groups. */
export const identityGroupMembers: Feature = {
  pc(host, platform) {
    const { chat, state } = platform
    const inGroup = (fields: v.InferOutput<typeof Group>) =>
      membersOf(state, findGroup(state, fields))
    /** Whom the caller may put into it. */
    const notInGroup = (fields: v.InferOutput<typeof Group>, caller: number) => {
      // Object keys are strings, so they become numbers before they are compared with the uids
      // from inGroup; left as text, none would match and the whole channel would count as outside.
      // A channel without member records gives an empty list.
      const { firstChannelId } = fields
      const members = Object.keys(state.members[firstChannelId] ?? {}).map(Number)
      const others = difference(members, inGroup(fields))
      return isForLower(findGroup(state, fields))
        ? others.filter((uid) => looksAfter(state, caller, firstChannelId, uid))
        : others
    }

    for (const [suffix, find] of [
      ['', inGroup],
      ['/notIn', notInGroup],
    ] as const) {
      host.get(PATH + suffix, (request) => {
        const caller = signedInCaller(state, request)
        const fields = checkFields(Search, request.query)
        const { firstChannelId, nickname } = fields
        // inGroup leaves the second argument unused; the caller matters only for the people
        // outside, whom notInGroup narrows down for the admin and black groups.
        return success(searchMembers(platform, firstChannelId, find(fields, caller), nickname))
      })

      host.get(`${PATH}/member/list${suffix}`, (request) => {
        const caller = signedInCaller(state, request)
        const { current, size, identityGroupId } = checkFields(Page, request.query)
        // A room that is linked in lists members of its own channel, whichever its readers are in.
        const firstChannelId = state.identityGroups[identityGroupId]?.firstChannelId ?? 0
        const members = find({ firstChannelId, identityGroupId }, caller)
        // Pages count from 1: current 2 with size 10 takes the positions 10 to 19. A page past the
        // end is empty.
        const page = members.slice((current - 1) * size, current * size)
        return success({
          current,
          records: page.map((uid) => describeInList(platform, firstChannelId, uid)),
        })
      })
    }

    /** Changes who was chosen by hand, and tells those whom it concerns. */
    const change = (path: string, apply: (group: IdentityGroup, uids: readonly number[]) => void) =>
      host.post(`/japi/channel/pc/identityGroup/member/${path}`, (request) => {
        const fields = checkFields(Members, request.body)
        const { firstChannelId } = fields
        const group = findGroup(state, fields)
        const caller = mustManage(state, request, firstChannelId)
        const { ownerUid } = findFirstChannel(state, firstChannelId)
        // Managing the channel is enough for other groups, but the administrators are chosen by
        // the owner alone.
        if (group.type === admin && caller !== ownerUid) {
          throw new Refusal(NOT_ALLOWED, '只有频道主可以设置管理员')
        }
        if (!isFilledByHand(group)) throw new Refusal(BAD_REQUEST, '不能修改该身份组的成员')
        const uids = uidsOf(state, firstChannelId, fields.memberList)
        // Each one is checked before apply runs, so a single refusal leaves the group as it was
        // for the whole list.
        for (const hashUid of isForLower(group) ? fields.memberList : []) {
          mustLookAfter(state, request, { firstChannelId, hashUid })
        }
        apply(group, uids)
        return success()
      })
    // Notices go to every uid passed on, whether or not anything changed for him. With 3 and 4 in
    // the group, adding 4 and 5 stores 3, 4, 5 and tells both 4 and 5.
    const choose = (group: IdentityGroup, memberUids: number[], changed: readonly number[]) => {
      group.memberUids = memberUids
      const { firstChannelId } = group
      for (const uid of changed) {
        chat.notify({ uid }, EnumBizType.UserIdentityModified, { firstChannelId })
      }
    }
    change('add', (group, uids) => {
      if (group.type !== black) choose(group, union(group.memberUids, uids), uids)
      else for (const uid of uids) ban(platform, group.firstChannelId, uid, forGood)
    })
    change('remove', (group, uids) => {
      if (group.type !== black) choose(group, difference(group.memberUids, uids), uids)
      else for (const uid of uids) endBan(platform, group.firstChannelId, uid)
    })
  },
}
