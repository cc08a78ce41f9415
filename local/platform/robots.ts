import { randomInt } from 'node:crypto'
import { ZVIMElemType } from '#common/engines/im-records'
import type { Platform } from './hosts'
import type { StoredMessage } from './im/chat'
import { newDraft } from './im/new-draft'
import { describeMember } from './member-records'
import { rightsIn } from './rights'
import type { Robot, RobotCommand, State, SubChannel } from './state'

/** As clients know them. */
const KIND = { written: 0, special: 1 }
/** Stands before the name of a special command, and isn't shown. */
const MARK = '/'

interface RobotHere extends Robot {
  uid: number
}

/** Those who are in a room. */
export const robotsIn = (state: State, { id, firstChannelId }: SubChannel): RobotHere[] =>
  Object.entries(state.robots).flatMap(([key, robot]) => {
    const uid = Number(key)
    const isHere = robot.subChannelIds.includes(id) && state.members[firstChannelId]?.[uid]
    return isHere ? [{ ...robot, uid }] : []
  })

export const kindOf = ({ page }: RobotCommand) => (page ? KIND.special : KIND.written)
export const fullNameOf = ({ name, page }: RobotCommand) => (page ? MARK + name : name)

type Source = Pick<Platform, 'addresses' | 'chat' | 'state'>

/** A robot with what he can do, for whoever writes in his room. */
export function describeRobot(source: Source, room: SubChannel, { id, uid, commands }: RobotHere) {
  const { hashUid, nickname, headUrl } = describeMember(source, room.firstChannelId, uid)
  const cmdList = commands.map((command) => ({
    id: command.id,
    key: command.key,
    name: fullNameOf(command),
    desc: command.description,
    type: kindOf(command),
  }))
  return { id, hashUid, nickname, avatar: headUrl, cmdList }
}

/** Lets the robots of its room answer a message that tells them to do something. */
export function answerAsRobots({ chat, state }: Source, message: StoredMessage): void {
  const room = state.subChannels[message.subChannelId]
  if (!room || state.robots[message.uid]) return
  const text = message.elements.map((each) => ('text' in each ? each.text : '')).join('')
  for (const robot of robotsIn(state, room)) {
    const { nickname = '' } = state.accounts[robot.uid] ?? {}
    // Their cards offer commands to copy, so that a mention may be nothing but text.
    const [, told] = text.split(`@${nickname} `)
    const command = robot.commands.find(({ name, page }) => !page && name === told?.trim())
    if (!command || !rightsIn(state, robot.uid, room).maySpeak) continue
    const answer = ANSWERS[command.key]?.(robot, state.accounts[message.uid]?.nickname ?? '')
    const elements = [{ elemType: ZVIMElemType.ZVIM_ELEM_TYPE_TEXT, text: answer ?? '' }] as const
    const cloudCustomData = JSON.stringify({ msgMergeType: [1] })
    chat.post(robot.uid, room.id, newDraft({ elements: [...elements], cloudCustomData }))
  }
}

const ANSWERS: Record<string, (robot: Robot, asker: string) => string> = {
  help: ({ commands }) =>
    commands.map(({ name, description }) => `${name}：${description}`).join('\n'),
  roll: (_, asker) => `${asker}掷出了 ${randomInt(1, 7)} 点`,
}
