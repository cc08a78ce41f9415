/*
 * Lists the people excluded from a channel page by page, and adds or lifts exclusions. Both routes
 * work on the blacklist held by the first-level channel in the shared state, which may be absent.
 * Rights are checked before that list is read or changed.
 */
import * as v from 'valibot'
import { BlacklistOperationSource } from '#common/bans'
import { signedInCaller } from '../callers'
import { exclude } from '../channel-exclusions'
import { success } from '../envelope'
import { Id, Switch } from '../field-types'
import { checkFields } from '../fields'
import type { Feature } from '../hosts'
import { describeMember } from '../member-records'
import { findFirstChannel, mustLookAfter, mustManage } from '../rights'
import type { Exclusion } from '../state'

const PATH = '/japi/channel/pc/first/blacklist'

const Channel = v.object({ firstChannelId: Id })
const Page = v.object({ ...Channel.entries, current: Id, size: Id, nickname: v.string() })
const Change = v.object({ ...Channel.entries, hashUid: v.string(), type: Switch })

/** Who may not come back to a channel. */
export const blacklist: Feature = {
  pc(host, platform) {
    const { state } = platform

    host.get(`${PATH}/page`, (request) => {
      const { firstChannelId, current, size, nickname } = checkFields(Page, request.query)
      mustManage(state, request, firstChannelId)
      // An account that is gone leaves its name and hashUid empty instead of failing the page. A
      // time of 1999 becomes 1.
      const describe = ({ uid, by, source, time, ...exclusion }: Exclusion) => ({
        ...describeMember(platform, firstChannelId, uid),
        uid,
        channelNickname: exclusion.nickname,
        opUserName: state.accounts[by]?.nickname ?? '',
        createSource: source,
        createHashUid: state.accounts[by]?.hashUid ?? '',
        createTime: Math.floor(time / 1000),
      })
      // The line break keeps a search from matching across the two names; an empty search keeps
      // everybody.
      const found = (findFirstChannel(state, firstChannelId).blacklist ?? [])
        .map(describe)
        .filter((each) => `${each.nickname}\n${each.channelNickname}`.includes(nickname))
      // Pages count from 1: current 2 with size 20 takes indexes 20 to 39 of what the search
      // found.
      return success({
        records: found.slice((current - 1) * size, current * size),
        total: found.length,
        pages: Math.ceil(found.length / size),
      })
    })

    host.post(`${PATH}/set`, (request) => {
      const { type: isRemoval, ...member } = checkFields(Change, request.body)
      const channel = findFirstChannel(state, member.firstChannelId)
      // A switch that is on puts the person on the list, one that is off lifts the exclusion.
      if (isRemoval) {
        const uid = mustLookAfter(state, request, member)
        const by = signedInCaller(state, request)
        exclude(platform, channel, { uid, by, source: BlacklistOperationSource.FRONT_OPERATION })
      } else {
        mustManage(state, request, channel.id)
        // An entry whose account is unknown has no hashUid to match and stays.
        channel.blacklist = channel.blacklist?.filter(
          ({ uid }) => state.accounts[uid]?.hashUid !== member.hashUid,
        )
      }
      return success()
    })
  },
}
