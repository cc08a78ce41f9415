/** Kinds of identity groups. */
export const RoleGroupType = {
  GROUP_TYPE_INVALID: 0,
  GROUP_TYPE_OWNER: 1,
  GROUP_TYPE_ADMIN: 2,
  GROUP_TYPE_SUB_ADMIN: 3,
  GROUP_TYPE_NORMAL: 4,
  GROUP_TYPE_BLACK: 5,
  GROUP_TYPE_DIY: 6,
  GROUP_TYPE_ALL_USER: 7,
  GROUP_TYPE_ROBOT: 8,
  /** Team owners of a voice room. */
  GROUP_TYPE_TEAM_OWNER: 9,
} as const

export type RoleGroupType = (typeof RoleGroupType)[keyof typeof RoleGroupType]

/** How a custom group was created. */
export const IDENTITY_GROUP_CREATE_TYPE = { NORMAL_CREATE: 1, FANS_CREATE: 2, NEW_USER: 3 } as const

/** How a custom group takes its members. */
export const DIY_IDENTITY_GROUP_USER_TYPE = {
  DIY_IDENTITY_GROUP_USER_TYPE_INVALID: 0,
  DIY_IDENTITY_GROUP_USER_TYPE_NORMAL: 1,
  DIY_IDENTITY_GROUP_USER_TYPE_FANS_ATTRIBUTE: 2,
  DIY_IDENTITY_GROUP_USER_TYPE_NEW_USER: 3,
} as const

/** What a fan must be or have to become a member. */
export const FANS_ATTRIBUTE_TYPE = {
  FANS_ATTRIBUTE_TYPE_INVALID: 0,
  FANS_ATTRIBUTE_TYPE_DIAMOND_FANS: 1,
  FANS_ATTRIBUTE_TYPE_ROOM_ADMIN: 2,
  FANS_ATTRIBUTE_TYPE_VEBO_ADMIN: 3,
  FANS_ATTRIBUTE_TYPE_DIY_FANS_LEVEL: 4,
} as const

/**
 * Who performed an operation.
 * @offered
 */
export const OPERATION_SOURCE_TYPE = {
  FRONT_OPERATION: 0,
  MANAGER_OPERATION: 1,
  SUPER_OPERATION: 2,
  AUDIT_OPERATION: 3,
} as const

/** What a group may do in a sub-channel. */
export const SUB_CHANNEL_RIGHT = { VIEW: 1, SPEAK: 2, AUDIO: 3 } as const

export const DIY_IDENTITY_GROUP_DEFAULT_NAME = '自定义身份组'
