import { CHANNEL_USER_TYPE } from '../../members/channel-users'
import type { RobotCommand } from './robots'

/** As lists and cards know him. */
export interface MentionedRobot {
  hashUid: string
  nickname: string
  headUrl?: string | undefined
}

/** Nothing for people. */
export const toRobot = ({
  userType,
  hashUid,
  nickname,
  headUrl,
}: MentionedRobot & { userType?: number | undefined }): MentionedRobot | undefined =>
  userType === CHANNEL_USER_TYPE.robot ? { hashUid, nickname, headUrl } : undefined

export const CommandType = { written: 0, special: 1 } as const

/** A special command's name begins with a mark that is for clients alone. */
export const shownNameOf = ({ name = '', type }: RobotCommand): string =>
  type === CommandType.special ? name.slice(1) : name

/** Counts from 1. A command that several robots know is found at the first of them. */
export const positionOf = (commands: readonly RobotCommand[], { key, type }: RobotCommand) =>
  commands.findIndex((each) => each.key === key && each.type === type) + 1 || -1

export const NOWHERE = -1

/** Where an arrow key leads to among so many commands. */
export function moveCursor(cursor: number, key: string, count: number): number {
  if (count === 0) return NOWHERE
  if (key === 'ArrowDown') return (cursor + 1) % count
  if (key === 'ArrowUp') return cursor === NOWHERE ? count - 1 : (cursor - 1 + count) % count
  return cursor
}

/** Pages read the token from their query, which stands before their own route. */
export function withToken(address: string, token: string): string {
  const route = address.indexOf('#/')
  const page = route < 0 ? address : address.slice(0, route)
  const sign = page.includes('?') ? '&' : '?'
  return `${page}${sign}token=${encodeURIComponent(token)}${address.slice(page.length)}`
}
