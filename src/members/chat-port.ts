import type { Id, UserCardInfo } from './user-card-info'

export interface SpecialCommand {
  firstChannelId: Id
  secondChannelId: Id
  cmdId: Id
  robotHashUid: string
  source: number
}

/** Of a robot the chat offers what he can do. */
interface Mentioned extends Pick<UserCardInfo, 'userType' | 'headUrl'> {
  id: string
  name: string
}

/** What cards and menus of members ask of the chat, which fills it. */
export const chatPort = {
  /** Mentions him in the input bar. */
  mention: (_member: Mentioned): void => {},
  /** Opens the page of a robot's command that is more than a text. */
  resolveSpecialRobotCmd: (_command: SpecialCommand): void => {},
}

export function fillChatPort(port: Partial<typeof chatPort>): void {
  Object.assign(chatPort, port)
}
