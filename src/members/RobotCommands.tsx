import { streamDot } from '../analytics/dots'
import { TrackerExposure } from '../analytics/TrackerExposure'
import { readPlace } from '../channels/visit/place'
import { notify } from '../components/ToastHost/notify'
import { chatPort } from './chat-port'
import styles from './UserCard.module.css'
import type { RobotCommand, UserCardInfo } from './user-card-info'

const SPECIAL = 1
const WELCOME = 8

interface RobotCommandsProps {
  card: UserCardInfo & { hashId: string }
  onClose: () => void
}

/** What a robot can be told. */
export function RobotCommands({ card, onClose }: RobotCommandsProps) {
  const groups = card.robotCmdGroupList ?? []
  const all = groups.flatMap(({ cmdList = [] }) => cmdList)

  function report(command: RobotCommand, event_id: number) {
    const { cmd, cmdId, cmdType } = command
    const ext = {
      _botappid: card.robotId,
      _s_pinid: readPlace().secondChannelId,
      _fc_type: cmdType === SPECIAL ? '2' : '1',
      _fc_word: cmd,
      _fc_id: cmdId,
      _fc_pos: all.indexOf(command) + 1 || -1,
    }
    streamDot.report('110102209', event_id, ext)
  }
  async function use(command: RobotCommand) {
    report(command, 1)
    onClose()
    if (command.cmdType === SPECIAL) {
      const { cmdId = '' } = command
      chatPort.resolveSpecialRobotCmd({
        ...readPlace(),
        cmdId,
        robotHashUid: card.hashId,
        source: 1,
      })
      return
    }
    await navigator.clipboard.writeText(`@${card.nickname} ${command.cmd}`)
    notify('success', '复制成功')
  }
  return groups.map(({ cmdGroupId, cmdGroupName, cmdList = [] }) => (
    <section key={cmdGroupId} className={styles.commands}>
      <h3>{cmdGroupName || '指令'}</h3>
      {cmdList.map((command) => (
        <CommandLine
          key={`${command.key}-${command.cmdType}`}
          command={command}
          onSeen={() => report(command, 3)}
          onClick={() => use(command)}
        />
      ))}
    </section>
  ))
}

interface CommandLineProps {
  command: RobotCommand
  onSeen: () => void
  onClick: () => void
}

function CommandLine({ command, onSeen, onClick }: CommandLineProps) {
  const { cmd, cmdDesc, cmdType } = command
  return (
    <TrackerExposure exportCallback={onSeen}>
      <button type="button" className={styles.command} onClick={onClick}>
        <span>
          {cmdType === SPECIAL ? cmd.slice(1) : cmd}
          <small>{cmdDesc}</small>
        </span>
        <em>{toAction(command)}</em>
      </button>
    </TrackerExposure>
  )
}

function toAction({ cmdId, cmdType, status }: RobotCommand): string {
  if (cmdType === 0) return '复制'
  if (cmdType !== SPECIAL) return ''
  if (Number(cmdId) !== WELCOME) return '›'
  return status === 0 ? '已启用 ›' : '未启用 ›'
}
