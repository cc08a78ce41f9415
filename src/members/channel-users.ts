/** Kinds of users that a list may hold. */
export const CHANNEL_USER_TYPE = { people: 0, robot: 1, all: 2 } as const

/** The tag after a user's name, by his kind. */
export const CHANNEL_USER_TYPE_INFO = { 1: '机器人', 3: '频道主', 4: '管理员' } as const
