import { streamDot } from '../../analytics/dots'
import { CommandType, shownNameOf } from './commands'
import type { Robot, RobotCommand } from './robots'

/** What opened the commands: a "/", or the mention of a robot. */
export type CommandTrigger = '/' | '@'

const CODES = { '/': '110102208', '@': '110102207' }
const CLICKED = 1
const OPENED = 2
const SHOWN = 3

interface Place {
  trigger: CommandTrigger
  secondChannelId: number
}

function report({ trigger, secondChannelId }: Place, event_id: number, ext: object = {}) {
  const _s_pinid = String(secondChannelId)
  streamDot.report(CODES[trigger], event_id, { _s_pinid, ...ext })
}

const describe = (robot: Robot | undefined, command: RobotCommand, position: number) => ({
  _botappid: String(robot?.id ?? 0),
  _fc_type: command.type === CommandType.special ? '2' : '1',
  _fc_word: shownNameOf(command),
  _fc_id: String(command.id ?? ''),
  _fc_pos: String(position),
})

export const robotDots = {
  listOpened: (secondChannelId: number) => report({ trigger: '/', secondChannelId }, OPENED),
  robotOpened: (secondChannelId: number, { id }: Robot) =>
    report({ trigger: '@', secondChannelId }, OPENED, { _botappid: String(id ?? '') }),
  commandSeen: (place: Place, command: RobotCommand, position: number) =>
    report(place, SHOWN, describe(command.targetRobot, command, position)),
  commandChosen: (place: Place, command: RobotCommand, position: number) =>
    report(place, CLICKED, describe(command.targetRobot, command, position)),
}
