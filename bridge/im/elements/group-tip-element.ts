import { pick } from 'es-toolkit/object'
import { TYPES } from '#common/im/types'
import { isEmpty } from '../is-empty'
import { MessageElement } from './message-element'
import { MessageType } from './message-type'

/** What a tip keeps of the group's profile. */
const KEYS_LIST = ['from', 'groupId', 'groupName', 'to']

interface GroupMember {
  userID: string
  nick?: string
  avatar?: string
  [field: string]: unknown
}

export interface GroupTip {
  operationType?: number
  operatorID?: string
  operatorInfo?: GroupMember
  memberInfoList?: GroupMember[]
  msgMemberInfo?: GroupMember[]
  memberExtraInfo?: { reason?: string }
  [field: string]: unknown
}

interface GroupTipContent {
  operatorID?: string
  userIDList?: (string | undefined)[]
  memberList?: GroupMember[]
  [field: string]: unknown
}

/** Something that happened in a group, such as the entry of members. */
export class GroupTipElement extends MessageElement {
  readonly type = MessageType.GroupTip
  readonly content: GroupTipContent = {}

  constructor(tip: GroupTip) {
    super()
    for (const [key, value] of Object.entries(withReason(tip))) this.#take(key, value)
    this.content.userIDList ??= [this.content.operatorID]
  }

  #take(key: string, value: unknown) {
    switch (key) {
      case 'remarkInfo':
      case 'operatorInfo':
      case 'memberExtraInfo':
      case 'onlineMemberInfo':
        break
      case 'memberInfoList':
      case 'msgMemberInfo':
        this.#takeMembers(value as GroupMember[])
        break
      case 'memberNum':
        this.content.memberNum = value
        this.content.memberCount = value
        break
      case 'groupProfile':
        this.content.groupProfile = pick(value as Record<string, unknown>, KEYS_LIST)
        break
      case 'newGroupProfile':
        this.content.newGroupProfile = withMuteFlag(value as Record<string, unknown>)
        break
      default:
        this.content[key] = value
    }
  }

  /** A second list only adds to what the first one tells of each member. */
  #takeMembers(members: GroupMember[]) {
    const known = this.content.memberList
    if (!known?.length) {
      this.content.memberList = members
      return
    }
    const additions = (userID: string) => members.filter((member) => member.userID === userID)
    this.content.memberList = known.map((member) =>
      Object.assign({}, member, ...additions(member.userID)),
    )
  }
}

const ABOUT_MEMBERS: readonly unknown[] = [
  TYPES.GRP_TIP_MBR_JOIN,
  TYPES.GRP_TIP_MBR_KICKED_OUT,
  TYPES.GRP_TIP_MBR_SET_ADMIN,
  TYPES.GRP_TIP_MBR_CANCELED_ADMIN,
]

/** Whose name and picture stand beside the tip. */
export function shownMember(tip: GroupTip): GroupMember | undefined {
  if (isEmpty(tip.memberInfoList)) return tip.operatorInfo
  return ABOUT_MEMBERS.includes(tip.operationType) ? tip.memberInfoList?.[0] : undefined
}

function withReason(tip: GroupTip): GroupTip {
  const { memberExtraInfo, msgMemberInfo } = tip
  if (!msgMemberInfo || isEmpty(memberExtraInfo)) return tip
  const reason = memberExtraInfo?.reason
  return { ...tip, msgMemberInfo: msgMemberInfo.map((member) => ({ ...member, reason })) }
}

function withMuteFlag(profile: Record<string, unknown>) {
  if (!('muteAllMembers' in profile)) return profile
  return { ...profile, muteAllMembers: profile.muteAllMembers === 1 }
}
