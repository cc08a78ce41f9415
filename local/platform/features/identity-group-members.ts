import { difference, union } from 'es-toolkit'
import type { FastifyRequest } from 'fastify'
import * as v from 'valibot'
import { EnumBizType } from '#common/biz-types'
import { RoleGroupType } from '#common/identity-groups'
import { signedInCaller } from '../callers'
import { BAD_REQUEST, NOT_ALLOWED, Refusal, success } from '../envelope'
import { Id, listOf } from '../field-types'
import { checkFields } from '../fields'
import type { Feature } from '../hosts'
import { findGroup, isFilledByHand, membersOf, uidsOf } from '../identity-groups'
import { describeMember, searchMembers } from '../member-records'
import { findFirstChannel, mustManage } from '../rights'
import type { IdentityGroup } from '../state'

const PATH = '/japi/channel/pc/user/search/identityGroup'

const Group = v.object({ firstChannelId: Id, identityGroupId: Id })
const Search = v.object({ ...Group.entries, nickname: v.pipe(v.string(), v.trim()) })
const Page = v.object({ ...Group.entries, current: Id, size: Id })
const Members = v.object({ ...Group.entries, memberList: listOf(v.string()) })

/** Members of a first-level channel inside and outside of its identity groups. */
export const identityGroupMembers: Feature = {
  pc(host, platform) {
    const { chat, state } = platform
    const describe = (firstChannelId: number, uid: number) =>
      describeMember(platform, firstChannelId, uid)
    const inGroup = (fields: v.InferOutput<typeof Group>) =>
      membersOf(state, findGroup(state, fields))
    const notInGroup = (fields: v.InferOutput<typeof Group>) =>
      difference(
        Object.keys(state.members[fields.firstChannelId] ?? {}).map(Number),
        inGroup(fields),
      )

    for (const [suffix, find] of [
      ['', inGroup],
      ['/notIn', notInGroup],
    ] as const) {
      host.get(PATH + suffix, (request) => {
        const fields = readFor(request, Search)
        const members = find(fields).map((uid) => describe(fields.firstChannelId, uid))
        return success(searchMembers(members, fields.nickname))
      })

      host.get(`${PATH}/member/list${suffix}`, (request) => {
        const fields = readFor(request, Page)
        const { current, size } = fields
        const page = find(fields).slice((current - 1) * size, current * size)
        return success({ records: page.map((uid) => describe(fields.firstChannelId, uid)) })
      })
    }

    /** Changes who was chosen by hand, and tells those whom it concerns. */
    const change = (
      path: string,
      apply: (group: IdentityGroup, uids: readonly number[]) => number[],
    ) =>
      host.post(`/japi/channel/pc/identityGroup/member/${path}`, (request) => {
        const fields = checkFields(Members, request.body)
        const { firstChannelId } = fields
        const group = findGroup(state, fields)
        const uid = mustManage(state, request, firstChannelId)
        const { ownerUid } = findFirstChannel(state, firstChannelId)
        if (group.type === RoleGroupType.GROUP_TYPE_ADMIN && uid !== ownerUid) {
          throw new Refusal(NOT_ALLOWED, '只有频道主可以设置管理员')
        }
        if (!isFilledByHand(group)) throw new Refusal(BAD_REQUEST, '不能修改该身份组的成员')
        const uids = uidsOf(state, firstChannelId, fields.memberList)
        group.memberUids = apply(group, uids)
        for (const uid of uids) {
          chat.notify({ uid }, EnumBizType.UserIdentityModified, { firstChannelId })
        }
        return success()
      })
    change('add', ({ memberUids }, uids) => union(memberUids, uids))
    change('remove', ({ memberUids }, uids) => difference(memberUids, uids))

    function readFor<Schema extends v.GenericSchema>(request: FastifyRequest, schema: Schema) {
      signedInCaller(state, request)
      return checkFields(schema, request.query)
    }
  },
}
