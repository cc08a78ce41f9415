import { escape as escapeHtml } from 'es-toolkit'
import * as v from 'valibot'
import { MSG_AT_ALL, MSG_AT_IDENTITY_GROUP } from '#common/engines/im-records'
import { RoleGroupType } from '#common/identity-groups'
import { signedInCaller } from '../callers'
import { success } from '../envelope'
import { Id } from '../field-types'
import { checkFields } from '../fields'
import type { Feature } from '../hosts'
import { groupsOf, groupsOfMember, highestFirst } from '../identity-groups'
import { describeMember, marksOfRobot } from '../member-records'
import { sectionsOf } from '../member-sections'
import { findFirstChannel, findSubChannel, manages, mustView, viewableIn } from '../rights'
import type { IdentityGroup, State } from '../state'

const PATH = '/japi/channel/pc'

const Page = v.object({ secondChannelId: Id, offset: Id, size: Id })
const Room = v.object({ secondChannelId: Id })
const Channel = v.object({ firstChannelId: Id })

/** As clients know them. */
const USER_TYPES = { everybody: 2, owner: 3, admin: 4, groups: 5, group: 6 }

const EVERYBODY = {
  hashUid: MSG_AT_ALL,
  nickname: '全体成员',
  headUrl: '',
  userType: USER_TYPES.everybody,
}
const GROUPS = { hashUid: '', nickname: '身份组', headUrl: '', userType: USER_TYPES.groups }

/** The first character of each initial, in the order of the Chinese alphabet. */
const FIRSTS = '阿八嚓哒妸发旮哈讥咔垃妈拏噢妑七呥仨他屲夕丫帀'
const INITIALS = 'ABCDEFGHJKLMNOPQRSTWXYZ'
const { compare } = new Intl.Collator('zh-CN-u-co-pinyin')

function initialOf(name: string): string {
  const [first = ''] = name
  if (/[a-z]/i.test(first)) return first.toUpperCase()
  if (!/\p{Script=Han}/u.test(first)) return '#'
  const later = [...FIRSTS].findIndex((each) => compare(each, first) > 0)
  return INITIALS.at(later < 0 ? -1 : later - 1) ?? '#'
}

const order = (initial: string) => (initial === '#' ? '[' : initial)

const {
  GROUP_TYPE_OWNER: owner,
  GROUP_TYPE_ADMIN: admin,
  GROUP_TYPE_SUB_ADMIN: subChannelAdmin,
  GROUP_TYPE_NORMAL: everybody,
  GROUP_TYPE_BLACK: black,
  GROUP_TYPE_ROBOT: robots,
} = RoleGroupType

const isMentionable = ({ type, subChannelId }: IdentityGroup) =>
  type !== black && type !== everybody && type !== robots && !subChannelId

/** The identity groups that somebody may mention. Rooms' administrators count as managers here. */
export function mentionableBy(state: State, uid: number, firstChannelId: number): IdentityGroup[] {
  const isManager = groupsOfMember(state, uid, firstChannelId).some(
    ({ type }) => type === owner || type === admin || type === subChannelAdmin,
  )
  return highestFirst(groupsOf(state, firstChannelId)).filter(
    (group) => isMentionable(group) && (isManager || !group.isMentionedByManagersOnly),
  )
}

/** Among the members that a search has found. */
export const toMentionRecord = ({ id, name, color }: IdentityGroup) => ({
  hashUid: `${MSG_AT_IDENTITY_GROUP}${id}`,
  nickname: escapeHtml(name),
  headUrl: '',
  userType: USER_TYPES.group,
  userTypeName: '身份组',
  userTypeColor: color,
  identityId: String(id),
})

const describeGroup = ({ id, name, color }: IdentityGroup) => ({
  identityGroupId: String(id),
  identityGroupName: escapeHtml(name),
  color,
  hashUid: `${MSG_AT_IDENTITY_GROUP}${id}`,
})

/** Whom and what a text may name. */
export const mentionLists: Feature = {
  pc(host, platform) {
    const { state } = platform

    host.get(`${PATH}/user/search/v2/secondChannel/at`, (request) => {
      const uid = signedInCaller(state, request)
      const { secondChannelId, offset, size } = checkFields(Page, request.query)
      const room = findSubChannel(state, secondChannelId)
      mustView(state, uid, room)
      const { firstChannelId } = room
      const { ownerUid } = findFirstChannel(state, firstChannelId)
      const members = sectionsOf(state, room)
        .flatMap(({ uids }) => uids)
        .map((each) => {
          const member = describeMember(platform, firstChannelId, each)
          const standing = manages(state, each, firstChannelId) ? USER_TYPES.admin : 0
          return {
            ...member,
            userType: each === ownerUid ? USER_TYPES.owner : standing,
            ...marksOfRobot(state, each),
            categoryName: initialOf(member.channelNickname || member.nickname),
          }
        })
        .sort((one, other) => (order(one.categoryName) < order(other.categoryName) ? -1 : 1))
      const special = [
        ...(manages(state, uid, firstChannelId) ? [EVERYBODY] : []),
        ...(mentionableBy(state, uid, firstChannelId).length > 0 ? [GROUPS] : []),
      ]
      return success({
        records: [...(offset === 0 ? special : []), ...members.slice(offset, offset + size)],
      })
    })

    host.get(`${PATH}/v3/second/atIdentityGroupList`, (request) => {
      const uid = signedInCaller(state, request)
      const { secondChannelId } = checkFields(Room, request.query)
      const room = findSubChannel(state, secondChannelId)
      mustView(state, uid, room)
      const groups = mentionableBy(state, uid, room.firstChannelId)
      return success({ atIdentityList: groups.map(describeGroup) })
    })

    host.get(`${PATH}/group/listLink`, (request) => {
      const uid = signedInCaller(state, request)
      const { firstChannelId } = checkFields(Channel, request.query)
      const { groupIds } = findFirstChannel(state, firstChannelId)
      const viewable = new Set(viewableIn(state, uid, firstChannelId))
      const groupList = groupIds
        .flatMap((id) => state.groups[id] ?? [])
        .map(({ id, name, subChannelIds }) => ({
          groupId: id,
          groupName: escapeHtml(name),
          secondChannelList: subChannelIds
            .flatMap((each) => state.subChannels[each] ?? [])
            .filter((room) => viewable.has(room))
            .map((room) => ({
              secondChannelId: room.id,
              secondChannelName: escapeHtml(room.name),
              type: room.type,
            })),
        }))
      return success({ groupList })
    })
  },
}
