import type { SubChannelType } from '#common/channel-kinds'

export type Id = string | number

export interface GroupAddress {
  firstChannelId: Id
  identityGroupId: Id
}

export interface NewGroup {
  firstChannelId: Id
  name: string
  color?: string
  /** One of `DIY_IDENTITY_GROUP_USER_TYPE`. */
  type: number
  showTagName?: number
  fansAttributeTypes?: FansAttributeCondition[]
  hashUidList?: string[]
  viewedSecondChannelIdList?: Id[]
  voicedSecondChannelIdList?: Id[]
}

export interface FansAttributeCondition {
  /** One of `FANS_ATTRIBUTE_TYPE`. */
  fansAttributeType: number
  value: number
}

export interface IdentityGroupDetail {
  identityGroupId?: string
  /** Escaped for HTML, as every name here. */
  name: string
  color: string
  /** What chats show beside a member's name; the group's name while empty. */
  tagName: string
  showTagName: number
  /** 1 while only those who manage the channel may mention the group. */
  onlyManageAtStatus: number
  /** 1 where that can be chosen. */
  enableIdentityOnlyManageAt: number
  fansAttributeTypes: FansAttributeCondition[]
  viewedSecondChannelIdList: Id[]
  voicedSecondChannelIdList: Id[]
  audioSecondChannelIdList: Id[]
  /** Who looks after which sub-channel; only of the sub-channel administrators. */
  groupVoList?: { groupId: number; groupName: string; itemVoList: SubChannelAdministrators[] }[]
}

export interface SubChannelAdministrators {
  identityGroupId: string
  secondChannelId: number
  name: string
  count: number
  type: SubChannelType
}

export interface MemberCandidate {
  hashUid: string
  nickname: string
  channelNickname: string
  headUrl: string
  /** Where a search found its text: 0 the nickname, 1 the one in this channel. */
  matchedQueries?: number[]
}
