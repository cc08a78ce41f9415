import { difference, union } from 'es-toolkit'
import type { FastifyRequest } from 'fastify'
import * as v from 'valibot'
import { EnumBizType } from '#common/biz-types'
import { signedInCaller } from '../callers'
import { BAD_REQUEST, Refusal, success } from '../envelope'
import { Id, listOf } from '../field-types'
import { checkFields } from '../fields'
import type { Feature } from '../hosts'
import { findGroup, isFilledByHand, membersOf, uidsOf } from '../identity-groups'
import { mustManage } from '../rights'
import { pictureAddress } from './pictures'

const PATH = '/japi/channel/pc/user/search/identityGroup'

const Group = v.object({ firstChannelId: Id, identityGroupId: Id })
const Search = v.object({ ...Group.entries, nickname: v.pipe(v.string(), v.trim()) })
const Page = v.object({ ...Group.entries, current: Id, size: Id })
const NewMembers = v.object({ ...Group.entries, memberList: listOf(v.string()) })

/** Members of a first-level channel inside and outside of its identity groups. */
export const identityGroupMembers: Feature = {
  pc(host, { addresses, chat, state }) {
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
        const found = find(fields).map((uid) => {
          const member = describe(fields.firstChannelId, uid)
          const names = [member.nickname, member.channelNickname]
          const matchedQueries = [0, 1].filter((name) => names[name]?.includes(fields.nickname))
          return { ...member, matchedQueries }
        })
        return success(found.filter(({ matchedQueries }) => matchedQueries.length > 0))
      })

      host.get(`${PATH}/member/list${suffix}`, (request) => {
        const fields = readFor(request, Page)
        const { current, size } = fields
        const page = find(fields).slice((current - 1) * size, current * size)
        return success({ records: page.map((uid) => describe(fields.firstChannelId, uid)) })
      })
    }

    host.post('/japi/channel/pc/identityGroup/member/add', (request) => {
      const fields = checkFields(NewMembers, request.body)
      mustManage(state, request, fields.firstChannelId)
      const group = findGroup(state, fields)
      if (!isFilledByHand(group)) throw new Refusal(BAD_REQUEST, '不能向该身份组添加成员')
      const { firstChannelId } = fields
      const added = uidsOf(state, firstChannelId, fields.memberList)
      group.memberUids = union(group.memberUids, added)
      for (const uid of added) {
        chat.notify({ uid }, EnumBizType.UserIdentityModified, { firstChannelId })
      }
      return success()
    })

    function readFor<Schema extends v.GenericSchema>(request: FastifyRequest, schema: Schema) {
      signedInCaller(state, request)
      return checkFields(schema, request.query)
    }

    function describe(firstChannelId: number, uid: number) {
      const account = state.accounts[uid]
      return {
        hashUid: account?.hashUid ?? '',
        nickname: account?.nickname ?? '',
        channelNickname: state.members[firstChannelId]?.[uid]?.nickname ?? '',
        headUrl: account ? pictureAddress(addresses, account.avatar) : '',
      }
    }
  },
}
