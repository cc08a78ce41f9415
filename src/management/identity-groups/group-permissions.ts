import { RoleGroupType } from '#common/identity-groups'

interface Block {
  /** Absent where there is only one. */
  subtitle?: string
  points: readonly (readonly [title: string, description: string])[]
}

const {
  GROUP_TYPE_OWNER,
  GROUP_TYPE_ADMIN,
  GROUP_TYPE_SUB_ADMIN,
  GROUP_TYPE_ROBOT,
  GROUP_TYPE_DIY,
  GROUP_TYPE_BLACK,
  GROUP_TYPE_NORMAL,
} = RoleGroupType

const ofManagers: readonly Block[] = [
  {
    points: [
      ['管理频道', '允许创建、编辑、删除子频道和分组并调整其排序'],
      ['管理成员', '允许成员禁言、移出其他成员'],
      ['设置管理员', '允许设置、撤销子频道管理员'],
      ['管理身份组', '允许创建、编辑、删除身份组'],
      ['查看权限', '允许查看所有子频道'],
      ['发言权限', '允许在所有子频道发言'],
    ],
  },
]

const ofSubChannelAdmins: readonly Block[] = [
  {
    subtitle: '通用权限',
    points: [
      ['编辑子频道信息', '允许成员编辑自己管理的子频道的名称'],
      ['设置子频道权限', '允许成员设置自己管理的子频道的可见/可发言权限'],
      ['查看权限', '允许查看自己管理的子频道'],
      ['发言权限', '允许在自己管理的子频道发言'],
    ],
  },
  {
    subtitle: '聊天子频道权限',
    points: [
      ['管理消息', '允许成员在自己管理的子频道中撤回其他成员消息'],
      ['设置发言频次', '允许成员设置自己管理的子频道的发言频次'],
      ['发起抽奖', '允许成员在自己管理的子频道中发起抽奖'],
    ],
  },
  {
    subtitle: '语音子频道权限',
    points: [
      ['管理发言', '允许成员在自己管理的子频道中对其他成员操作开、闭麦'],
      ['设置子频道人数上限', '允许成员设置自己管理的子频道的人数上限'],
    ],
  },
]

/** What a group's members may do by its type, which nobody can change. */
export const FIXED_PERMISSIONS: Partial<Record<RoleGroupType, readonly Block[]>> = {
  [GROUP_TYPE_OWNER]: ofManagers,
  [GROUP_TYPE_ADMIN]: ofManagers,
  [GROUP_TYPE_ROBOT]: ofManagers,
  [GROUP_TYPE_SUB_ADMIN]: ofSubChannelAdmins,
}

/** Those whose rooms are chosen one by one. */
export const GROUP_TYPES_WITH_ROOMS: readonly RoleGroupType[] = [
  GROUP_TYPE_DIY,
  GROUP_TYPE_BLACK,
  GROUP_TYPE_NORMAL,
]
