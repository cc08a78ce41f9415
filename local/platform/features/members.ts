import * as v from 'valibot'
import { signedInCaller } from '../callers'
import { BAD_REQUEST, Refusal, success } from '../envelope'
import { Id } from '../field-types'
import { checkFields } from '../fields'
import type { Feature } from '../hosts'
import { describeMember, searchMembers } from '../member-records'
import { findFirstChannel } from '../rights'
import type { Mute } from '../state'

const PATH = '/japi/channel/pc'

const Channel = v.object({ firstChannelId: Id })
const Page = v.object({ ...Channel.entries, current: Id, size: Id })
const Search = v.object({ ...Channel.entries, nickname: v.pipe(v.string(), v.trim()) })
const Member = v.object({ ...Channel.entries, hashUid: v.string() })

export const notMuted: Mute = { muteReason: '', muteTime: '', timeType: 0 }

/** Users as members of a first-level channel. */
export const members: Feature = {
  pc(host, platform) {
    const { state } = platform
    const allOf = (firstChannelId: number) =>
      Object.keys(state.members[firstChannelId] ?? {}).map(Number)

    host.get(`${PATH}/v3/first/userInfo`, (request) => {
      const uid = signedInCaller(state, request)
      const { firstChannelId } = checkFields(Channel, request.query)
      const { ownerUid } = findFirstChannel(state, firstChannelId)
      return success({
        ...describeMember(platform, firstChannelId, uid),
        uid,
        inside: Number(state.members[firstChannelId]?.[uid] !== undefined),
        isOwner: Number(uid === ownerUid),
        muteInfo: state.mutes[uid] ?? notMuted,
      })
    })

    host.get(`${PATH}/member/getUserInfo`, (request) => {
      signedInCaller(state, request)
      const { firstChannelId, hashUid } = checkFields(Member, request.query)
      const account = Object.values(state.accounts).find((each) => each.hashUid === hashUid)
      if (!account) throw new Refusal(BAD_REQUEST, '用户不存在')
      const { uid } = account
      return success({ ...describeMember(platform, firstChannelId, uid), uid })
    })

    host.get(`${PATH}/user/search/queryFirstChannelUserPage`, (request) => {
      signedInCaller(state, request)
      const { firstChannelId, current, size } = checkFields(Page, request.query)
      const page = allOf(firstChannelId).slice((current - 1) * size, current * size)
      return success({
        records: page.map((uid) => describeMember(platform, firstChannelId, uid)),
      })
    })

    host.get(`${PATH}/user/search/firstChannel`, (request) => {
      signedInCaller(state, request)
      const { firstChannelId, nickname } = checkFields(Search, request.query)
      return success(searchMembers(platform, firstChannelId, allOf(firstChannelId), nickname))
    })
  },
}
