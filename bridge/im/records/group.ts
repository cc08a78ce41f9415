import { cloneDeepWith } from 'es-toolkit/object'
import type { NativeGroupInfo } from '#common/engines/im-records'
import { integerOf } from '../engine-values'

/** A joined first-level channel. Its unread counters are those of its topics. */
export type Group = ReturnType<typeof toGroup>

export function toGroup(info: Partial<NativeGroupInfo>) {
  return {
    groupID: info.groupID ?? '',
    groupType: info.groupType ?? 0,
    groupName: info.groupName ?? '',
    notification: info.notification ?? '',
    introduction: info.introduction ?? '',
    faceURL: info.faceURL ?? '',
    allMuted: info.allMuted ?? 0,
    owner: info.owner ?? '',
    memberCount: integerOf(info.memberCount) ?? '',
    maxMemberCount: integerOf(info.maxMemberCount) ?? '',
    isSupportTopic: info.isSupportTopic === 1,
    selfInfo: membershipOf(info.selfInfo),
    lastMessage: withNumbers(info.lastMessage) ?? {
      lastTime: '',
      lastSequence: '',
      fromAccount: '',
      messageForShow: '',
    },
    groupCustomField: withNumbers(info.groupCustomField) ?? [],
    communityType: 2,
  }
}

/** The engine's own records may hold 64-bit integers at any depth; the page's store can't. */
const withNumbers = <Value>(value: Value): Value =>
  cloneDeepWith(value, (inner) => (typeof inner === 'bigint' ? Number(inner) : undefined))

interface Membership {
  userID: string
  nameCard: string | undefined
  joinTime: number | string | undefined
  role: number | string | undefined
  messageRemindType: number | string | undefined
  readedSequence: number | undefined
  excludedUnreadSequenceList: (number | undefined)[] | undefined
  memberCustomField: undefined
}

const noMembership: Membership = {
  userID: '',
  nameCard: '',
  joinTime: '',
  role: '',
  messageRemindType: '',
  readedSequence: 0,
  excludedUnreadSequenceList: undefined,
  memberCustomField: undefined,
}

/** The signed-in user's own. */
function membershipOf(info: NativeGroupInfo['selfInfo']): Membership {
  if (!info) return noMembership
  const { nameCard, role, messageRemindType } = info
  return {
    ...noMembership,
    nameCard,
    joinTime: integerOf(info.joinTime),
    role,
    messageRemindType,
    readedSequence: integerOf(info.readedSequence),
    excludedUnreadSequenceList: info.excludedUnreadSequenceList?.map(integerOf),
  }
}
