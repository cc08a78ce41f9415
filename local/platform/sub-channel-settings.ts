import { isEqual, uniq } from 'es-toolkit'
import { EnumBizType } from '#common/biz-types'
import { SUB_CHANNEL_RIGHT } from '#common/identity-groups'
import { groupsWithRight, moveSubChannel, type Right, setRight } from './channel-layout'
import { BAD_REQUEST, Refusal } from './envelope'
import { groupsOf } from './identity-groups'
import type { State, SubChannel } from './state'

const rights: [type: number, right: Right][] = [
  [SUB_CHANNEL_RIGHT.VIEW, 'viewed'],
  [SUB_CHANNEL_RIGHT.SPEAK, 'voiced'],
]

/** The identity groups that each right is limited to, none where everybody has it. */
export const rightLists = (state: State, subChannel: SubChannel) =>
  rights.map(([type, right]) => ({
    type,
    identityGroupList: groupsWithRight(state, subChannel, right).map(({ id }) => String(id)),
  }))

/** A right with all groups that it can be limited to. */
export function describeRight(state: State, subChannel: SubChannel, right: Right) {
  const selected = groupsWithRight(state, subChannel, right)
  return {
    allOpenSwitch: Number(selected.length === 0),
    all: groupsOf(state, subChannel.firstChannelId)
      .filter(({ subChannelId }) => !subChannelId || subChannelId === subChannel.id)
      .map(({ id, name, type }) => ({
        identityGroupId: String(id),
        identityGroupName: name,
        identityGroupType: type,
      })),
    selected: selected.map(({ id }) => String(id)),
  }
}

/** What its managers can change. */
export const settingsOf = (state: State, subChannel: SubChannel) => ({
  name: subChannel.name,
  intro: subChannel.intro ?? '',
  password: subChannel.password ?? '',
  slowSpeedMode: subChannel.slowSpeedMode ?? 0,
  notifyStatus: Number(subChannel.notifiesAll ?? false),
  groupId:
    Object.values(state.groups).find((group) => group.subChannelIds.includes(subChannel.id))?.id ??
    0,
  permissionList: rightLists(state, subChannel),
})

type Settings = ReturnType<typeof settingsOf>

/** How members hear of a change. */
const notices: Record<keyof Settings, number> = {
  name: EnumBizType.SubCNChangeName,
  intro: EnumBizType.SubCNChangeName,
  password: EnumBizType.ChannelPasswordStatus,
  slowSpeedMode: EnumBizType.SubCNSendCD,
  notifyStatus: EnumBizType.NotifyStatusChange,
  groupId: EnumBizType.GroupRankChange,
  permissionList: EnumBizType.IdentityModified,
}

type Changes = Partial<Pick<SubChannel, 'name' | 'intro' | 'password' | 'slowSpeedMode'>> & {
  notifyStatus?: boolean | undefined
  groupId?: number | undefined
  permissionList?: { type: number; identityGroupList: number[] }[] | undefined
}

/** Answers the business types of the notices that tell of it. */
export function changeSettings(state: State, subChannel: SubChannel, changes: Changes): number[] {
  const { groupId, permissionList = [], notifyStatus, ...fields } = changes
  const before = settingsOf(state, subChannel)
  if (groupId !== undefined && groupId !== before.groupId) {
    const group = state.groups[groupId]
    if (group?.firstChannelId !== subChannel.firstChannelId) {
      throw new Refusal(BAD_REQUEST, '分组不存在')
    }
    moveSubChannel(state, subChannel, group)
  }
  for (const { type, identityGroupList } of permissionList) {
    const right = rights.find(([each]) => each === type)?.[1]
    if (right) setRight(state, subChannel, right, identityGroupList)
  }
  Object.assign(subChannel, fields, notifyStatus !== undefined && { notifiesAll: notifyStatus })

  const after = settingsOf(state, subChannel)
  const names = Object.keys(notices) as (keyof Settings)[]
  return uniq(
    names.filter((name) => !isEqual(before[name], after[name])).map((name) => notices[name]),
  )
}
