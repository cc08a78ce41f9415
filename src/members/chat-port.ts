import type { Id } from './user-card-info'

interface SpecialCommand {
  firstChannelId: Id
  secondChannelId: Id
  cmdId: Id
  robotHashUid: string
  source: number
}

/** What cards and menus of members ask of the chat, which fills it. */
export const chatPort = {
  /** Mentions him in the input bar. */
  mention: (_member: { id: string; name: string }): void => {},
  /** Opens the page of a robot's command that is more than a text. */
  resolveSpecialRobotCmd: (_command: SpecialCommand): void => {},
}

export function fillChatPort(port: Partial<typeof chatPort>): void {
  Object.assign(chatPort, port)
}
