import type { MouseEvent, ReactNode } from 'react'
import { EnumBizType } from '#common/biz-types'
import { useCheckIsLv1Inside } from '../channels/me/membership'
import { notify } from '../components/ToastHost/notify'
import { MemberLink } from '../members/MemberLink'
import { InteractServices } from '../services/dialog-bus/interact-services'
import { getSingleInstance } from '../services/service-look-up'
import { useLoginStore } from '../signin/my-user-info'
import type { ChatListMessage } from './chat-list-message'
import { readCustomData } from './custom-data'
import { messageListPort } from './message-list-port'
import styles from './SystemLine.module.css'
import type { SystemHint } from './system-hint'

type Line = (hint: SystemHint) => ReactNode

/** What each kind of line says. */
const LINES: Record<number, Line> = {
  [EnumBizType.TopMessage]: ({ text, hashUid }) => (
    <>
      管理员 <Name hashUid={hashUid}>{text}</Name> 添加了一条置顶
    </>
  ),
  [EnumBizType.GroupNicknameRuleSetting]: ({ text }) => text,
  [EnumBizType.FreshmanWelcome]: ({ nickname, text, hashUid }) => (
    <>
      <Name hashUid={hashUid}>{nickname}</Name> {text}
    </>
  ),
  [EnumBizType.TodoReminder]: (hint) => <ToDoLine {...hint} />,
}

const drawnLottery: Line = ({ text, originMessageSeq = Number.NaN }) => (
  <>
    {text}
    <button
      type="button"
      className={styles.action}
      onClick={() => messageListPort.jumpTo(originMessageSeq)}
    >
      点击查看
    </button>
  </>
)

function ToDoLine({ text, originMessageSeq, todoId = 0 }: SystemHint) {
  const isInside = useCheckIsLv1Inside()
  const show = async ({ currentTarget: button }: MouseEvent) => {
    if (!originMessageSeq) return
    if (!isInside) return notify('info', '请点击下方按钮加入频道后再试')
    const source = await messageListPort.findMessage(originMessageSeq)
    // Another room may be open by now.
    if (!button.isConnected) return
    if (source?.isRevoked) notify('info', '该消息已被撤回，暂不可查看')
    else getSingleInstance(InteractServices).emit('SHOW_TODO_DETAIL', { todoId })
  }
  return (
    <>
      {text}
      <button type="button" className={styles.action} onClick={show}>
        待办
      </button>
    </>
  )
}

const Name = (member: { hashUid: string | undefined; children: ReactNode }) => (
  <MemberLink {...member} className={styles.name} />
)

interface SystemLineProps {
  message: ChatListMessage
  hint?: SystemHint | undefined
  /** That row is the one to be found then. */
  isBelowRow?: boolean
}

/** Tells in the middle of the list what happened. */
export function SystemLine({ message, hint, isBelowRow = false }: SystemLineProps) {
  const timUid = useLoginStore('timUid')
  const says =
    message.isRevoked || !hint
      ? revokeText(message, timUid)
      : (LINES[hint.bizType ?? 0] ?? drawnLottery)(hint)
  return (
    <div
      {...(!isBelowRow && { id: `seq-${message.sequence}`, 'data-id': message.ID })}
      className={styles.line}
    >
      {says}
    </div>
  )
}

function revokeText(message: ChatListMessage, timUid: string | undefined): string {
  const who = revokedBy(message, timUid)
  return who ? `${who}撤回了1条消息` : '消息被撤回'
}

function revokedBy(message: ChatListMessage, timUid: string | undefined): string | undefined {
  const { recall } = readCustomData(message)
  if (!recall) return undefined
  const { recallOperatorId, recallOperatorGroupName, recallOperatorName } = recall
  if (recallOperatorId === timUid) return '你'
  if (recallOperatorId !== message.from) return '管理员'
  return recallOperatorGroupName || recallOperatorName
}
