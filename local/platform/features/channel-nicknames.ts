/*
 * Tells members the nickname rule of a channel and lets them set their own nickname there. The new
 * name is stored in the member record of that channel, and the chat then tells the whole channel.
 */
import * as v from 'valibot'
import { EnumBizType } from '#common/biz-types'
import { signedInCaller } from '../callers'
import { NOT_ALLOWED, Refusal, success } from '../envelope'
import { Id } from '../field-types'
import { checkFields } from '../fields'
import type { Feature } from '../hosts'
import { findFirstChannel } from '../rights'
import { mustBePublishable } from './text-screening'

const PATH = '/japi/channel/pc/member'
const LONGEST = 24

const Channel = v.object({ firstChannelId: Id })
/**
 * Trimmed before it is checked and stored, so spaces at the ends don't count toward the length.
 */
const Nickname = v.object({ ...Channel.entries, nickname: v.pipe(v.string(), v.trim()) })

/** What members call themselves in a channel. */
export const channelNicknames: Feature = {
  pc(host, { chat, state }) {
    host.get(`${PATH}/getFirstChannelNicknameRule`, (request) => {
      signedInCaller(state, request)
      const { firstChannelId } = checkFields(Channel, request.query)
      return success({ nicknameExample: findFirstChannel(state, firstChannelId).nicknameRule })
    })

    host.post(`${PATH}/setFirstChannelNickname`, (request) => {
      const uid = signedInCaller(state, request)
      const { firstChannelId, nickname } = checkFields(Nickname, request.body)
      const member = state.members[firstChannelId]?.[uid]
      // Nicknames live in the member record, so without one there is nowhere to keep the name.
      if (!member) throw new Refusal(NOT_ALLOWED, '你还不是频道成员')
      // Checked before the assignment: a refused name leaves the old one in place.
      mustBePublishable(nickname, '昵称', LONGEST)
      member.nickname = nickname
      chat.notify({ firstChannelId }, EnumBizType.GroupNicknameChangeNotice, {
        uid,
        hashUid: state.accounts[uid]?.hashUid,
        firstChannelId,
        channelNickname: nickname,
      })
      return success()
    })
  },
}
