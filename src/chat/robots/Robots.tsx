import { type ReactNode, type Ref, useEffect, useImperativeHandle, useRef, useState } from 'react'
import { TrackerExposure } from '../../analytics/TrackerExposure'
import { RoleTag } from '../../channels/identity-groups/RoleTag'
import { Avatar } from '../../components/Avatar/Avatar'
import { Empty } from '../../components/Empty/Empty'
import { Icon } from '../../components/Icon/Icon'
import { Spinner } from '../../components/Spinner/Spinner'
import { CHANNEL_USER_TYPE_INFO } from '../../members/channel-users'
import { useService } from '../../services/service-look-up'
import { useAppSelector } from '../../store/app-hooks'
import { reverseEscapeChar } from '../../text/entities'
import type { Room } from '../input/send-message'
import type { MentionListHandle } from '../mentions/useMentionList'
import {
  CommandType,
  type MentionedRobot,
  moveCursor,
  NOWHERE,
  positionOf,
  shownNameOf,
} from './commands'
import styles from './Robots.module.css'
import { robotDots } from './robot-dots'
import { RobotService } from './robot-service'
import type { Robot, RobotCommand } from './robots'

interface RobotsProps {
  ref: Ref<MentionListHandle>
  room: Room
  /** Whom the text has just mentioned. Without him all robots of the room are offered. */
  robot: MentionedRobot | undefined
  /** With one that is to be written. */
  onCommand: (command?: RobotCommand) => void
  onEnd: () => void
}

/** Where the command of a robot was chosen, as the server knows it. */
const SOURCE = { '@': 2, '/': 3 }
const KEYS = ['ArrowUp', 'ArrowDown', 'ArrowLeft', 'ArrowRight', ' ']

/** What the robots of the room can be told, while the text has the focus. */
export function Robots({ ref, room, robot, onCommand, onEnd }: RobotsProps) {
  const service = useService(RobotService)
  const { robotListPopVisible, robotList, currentRobot, cmdList } = useAppSelector(
    ({ robotData }) => robotData,
  )
  const [cursor, setCursor] = useState(NOWHERE)
  const list = useRef<HTMLDivElement>(null)
  const robots = robotListPopVisible ? robotList : currentRobot ? [currentRobot] : []
  // Those that were offered last stay in the store.
  const commands = robots.length > 0 ? cmdList : []
  const { secondChannelId } = room
  const trigger = robot ? '@' : '/'
  const place = { trigger, secondChannelId } as const

  useEffect(() => {
    setCursor(NOWHERE)
    if (robot) service.showRobot(secondChannelId, robot)
    else service.showRobotList(secondChannelId)
    return () => service.closeRobotPop()
  }, [service, secondChannelId, robot])
  useEffect(() => {
    const row = list.current?.querySelectorAll('[role=option]')[cursor]
    row?.scrollIntoView({ block: 'nearest' })
  }, [cursor])

  function pick(command: RobotCommand, position: number) {
    robotDots.commandChosen(place, command, position)
    onCommand(command.type === CommandType.written ? command : undefined)
    if (command.type !== CommandType.special) return
    const { id: cmdId = '', targetRobot } = command
    const robotHashUid = targetRobot?.hashUid ?? ''
    service.resolveSpecialRobotCmd({ ...room, cmdId, robotHashUid, source: SOURCE[trigger] })
  }

  useImperativeHandle(ref, () => ({
    takesKey(event) {
      const { key, shiftKey } = event
      if (key === 'Escape') {
        event.stopPropagation()
        onEnd()
        return true
      }
      if (key === 'Enter' && !shiftKey) {
        const command = commands[cursor]
        if (command) pick(command, cursor + 1)
        return true
      }
      setCursor(moveCursor(cursor, key, commands.length))
      return KEYS.includes(key)
    },
  }))

  if (robots.length === 0) return null
  return (
    <div ref={list} role="listbox" aria-label="机器人指令" tabIndex={-1} className={styles.list}>
      {robots.map((each) => (
        <RobotCard key={each.hashUid} robot={each}>
          {commands.map(
            (command, index) =>
              command.targetRobot?.hashUid === each.hashUid && (
                <RobotCmd
                  key={`${command.key} ${command.id}`}
                  command={command}
                  isSelected={index === cursor}
                  onPoint={() => setCursor(index)}
                  onSeen={() =>
                    robotDots.commandSeen(place, command, positionOf(commands, command))
                  }
                  onPick={() => pick(command, positionOf(commands, command))}
                />
              ),
          )}
        </RobotCard>
      ))}
    </div>
  )
}

/** Until he has answered what he can do, he only says who he is. */
function RobotCard({ robot, children }: { robot: Robot; children: ReactNode }) {
  const { nickname = '', avatar, cmdList } = robot
  const name = reverseEscapeChar(nickname)
  return (
    // biome-ignore lint/a11y/useSemanticElements: a fieldset is for fields
    <div role="group" aria-label={name} aria-busy={!cmdList}>
      <header className={styles.robot}>
        <Avatar src={avatar} size={24} alt="" />
        <span className={styles.name}>{name}</span>
        <RoleTag color={undefined}>{CHANNEL_USER_TYPE_INFO[1]}</RoleTag>
      </header>
      {children}
      {!cmdList && (
        <div className={styles.waiting}>
          <Spinner />
        </div>
      )}
      {cmdList?.length === 0 && <Empty emptyText="暂无可用机器人功能" size={80} />}
    </div>
  )
}

interface RobotCmdProps {
  command: RobotCommand
  isSelected: boolean
  onPoint: () => void
  onSeen: () => void
  onPick: () => void
}

function RobotCmd({ command, isSelected, onPoint, onSeen, onPick }: RobotCmdProps) {
  const name = shownNameOf(command)
  return (
    <TrackerExposure exportCallback={onSeen}>
      <button
        type="button"
        role="option"
        tabIndex={-1}
        aria-selected={isSelected}
        className={styles.command}
        onPointerMove={onPoint}
        onClick={onPick}
      >
        <span className={styles.name} data-hint={name}>
          {name}
        </span>
        {command.type === CommandType.written && (
          <span className={styles.description} data-hint={command.desc}>
            {command.desc}
          </span>
        )}
        {command.type === CommandType.special && <Icon type="arrow-right" size={12} />}
      </button>
    </TrackerExposure>
  )
}
