import type { Id } from './user-card-info'

interface SpecialCommand {
  firstChannelId: Id
  secondChannelId: Id
  cmdId: Id
  robotHashUid: string
  source: number
}

/** What a robot's card asks of the chat, which fills it. */
export const robotPort = {
  /** Opens the page of a command that is more than a text. */
  resolveSpecialRobotCmd: (_command: SpecialCommand): void => {},
}
