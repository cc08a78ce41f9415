import { escape as escapeHtml } from 'es-toolkit'
import * as v from 'valibot'
import { signedInCaller } from '../callers'
import { success } from '../envelope'
import { Id } from '../field-types'
import { checkFields } from '../fields'
import type { Feature } from '../hosts'
import { tagOf } from '../identity-group-records'
import { describeInList, marksOfRobot, onlineStatusOf, searchMembers } from '../member-records'
import { sectionsOf } from '../member-sections'
import { findSubChannel, mustView } from '../rights'
import { mentionableBy, toMentionRecord } from './mention-lists'

const PATH = '/japi/channel/pc'
/** Of the first answer; the others come in pages. */
const FIRST_MEMBERS = 100
const FOUND_PAGE = 20

const Room = v.object({ secondChannelId: Id })
const Search = v.object({
  ...Room.entries,
  nickname: v.pipe(v.string(), v.trim(), v.nonEmpty()),
  scrollId: v.optional(v.union([v.literal(''), Id]), ''),
  scrollCount: Id,
  /** Whether identity groups are looked for as well. */
  atIdentity: v.optional(v.string()),
})

/** The members beside a room. */
export const memberList: Feature = {
  pc(host, platform) {
    const { state } = platform

    host.get(`${PATH}/v3/identityGroup/secondChannel/member/init`, (request) => {
      const uid = signedInCaller(state, request)
      const { secondChannelId } = checkFields(Room, request.query)
      const room = findSubChannel(state, secondChannelId)
      mustView(state, uid, room)
      let left = FIRST_MEMBERS
      const sections = sectionsOf(state, room).map(({ group, uids }) => {
        const first = uids.slice(0, left)
        left -= first.length
        return {
          identityGroupId: String(group.id),
          name: escapeHtml(group.name),
          tagName: tagOf(group),
          isShowTagName: group.showsTag,
          color: group.color,
          total: uids.length,
          memberVoList: first.map((each) => describeInList(platform, room.firstChannelId, each)),
        }
      })
      return success({ channelMemberIdentityGroupVoList: sections })
    })

    host.post(`${PATH}/user/search/v2/secondChannel`, (request) => {
      const uid = signedInCaller(state, request)
      const fields = checkFields(Search, request.body)
      const { secondChannelId, nickname, scrollId, scrollCount, atIdentity } = fields
      const room = findSubChannel(state, secondChannelId)
      mustView(state, uid, room)
      const { firstChannelId } = room
      const members = sectionsOf(state, room).flatMap(({ uids }) => uids)
      const groups =
        atIdentity === '1'
          ? mentionableBy(state, uid, firstChannelId)
              .filter(({ name }) => name.includes(nickname))
              .map(toMentionRecord)
          : []
      const start = Number(scrollId)
      const records = [...groups, ...searchMembers(platform, firstChannelId, members, nickname)]
        .slice(start, start + FOUND_PAGE)
        .map((member) => ({
          ...member,
          ...('uid' in member && {
            ...marksOfRobot(state, member.uid),
            onlineStatus: onlineStatusOf(platform, member.uid),
          }),
          highlightWords: [nickname],
        }))
      return success({ records, scrollCount, scrollId: String(start + records.length) })
    })
  },
}
