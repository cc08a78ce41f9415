import type { ApiEnvelope } from '#common/webapi/types'
import { read, recordOf } from '../channels/channel-api'

export type Id = number | string

/** A member, and where he was clicked: what is opened for him keeps both to the end. */
export interface MemberPlace {
  firstChannelId: Id
  secondChannelId: Id
  hashId: string
}

export interface CardIdentityGroup {
  identityGroupId: Id
  identityGroupName?: string
  /** See `RoleGroupType`. */
  identityGroupType?: number
  identityGroupCreateType?: number
  color?: string
  /** The room whose administrators these are. */
  secondChannelName?: string
}

export interface RobotCommand {
  key?: string
  /** That of a special command begins with a marker. */
  cmd: string
  cmdDesc?: string
  cmdId?: Id
  /** 0 for a text to send, 1 for a special command. */
  cmdType?: number
  status?: number
}

/** What the server tells of a member, and of what the user may do with him. */
export interface UserCardInfo {
  uid?: Id
  nickname?: string
  channelNickname?: string
  headUrl?: string
  onlineStatus?: number
  /** 1 for robots. */
  userType?: number
  robotId?: Id
  robotDesc?: string
  joinDay?: number
  forbidVoiceStatus?: number
  forbidAudioStatus?: number
  userIdentityGroupList?: CardIdentityGroup[]
  userSubAdminIdentityGroupList?: CardIdentityGroup[]
  /** Permission points. */
  userRightMenuList?: string[]
  menuIdentityGroupList?: CardIdentityGroup[]
  robotCmdGroupList?: { cmdGroupId: Id; cmdGroupName?: string; cmdList?: RobotCommand[] }[]
  userCardJumpInfo?: { rid?: Id; firstChannelId?: Id; secondChannelId?: Id; hashUid?: string }
}

/** Nothing where nobody answers. */
export async function requestUserCard({ hashId, firstChannelId, secondChannelId }: MemberPlace) {
  const params = { hashId, firstChannelId, secondChannelId }
  const reply = await read<UserCardInfo | string>('v3/user/card', params)
  return (
    reply && ({ ...reply, data: recordOf(reply.data) } as ApiEnvelope<UserCardInfo | undefined>)
  )
}
