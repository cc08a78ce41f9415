import { useEffect, useEffectEvent, useState } from 'react'
import { read } from '../../channels/channel-api'
import { useCheckIsLv1Inside } from '../../channels/me/membership'
import { useLoaded } from '../../channels/useLoaded'
import { ask } from '../../components/ConfirmDialog/modal-confirm'
import { Dialog } from '../../components/Dialog/Dialog'
import { Spinner } from '../../components/Spinner/Spinner'
import type { ChatListMessage } from '../../messages/chat-list-message'
import { MessageContainer } from '../../messages/MessageContainer'
import { messageListPort } from '../../messages/message-list-port'
import { MessageOrigin } from '../../messages/message-origin'
import { getSingleInstance } from '../../services/service-look-up'
import { StreamServices } from '../../services/streams'
import { useRetries } from '../../timing/useRetries'
import { DoneUsers } from './DoneUsers'
import styles from './ToDo.module.css'
import { type ToDoDetail, ToDoFooter } from './ToDoFooter'
import { ToDoStatus } from './to-do-list'
import { confirmToDo, endToDo, reportToDo, type ToDoIds, viewToDo } from './to-do-requests'
import { useOneAtATime } from './useOneAtATime'
import { useManagesToDos } from './useRoomToDos'

interface ToDoModalProps {
  toDo: ToDoIds
  onClose: () => void
}

/** One to-do: its message, when it ends, and for managers who has confirmed it. */
export function ToDoModal({ toDo, onClose }: ToDoModalProps) {
  const manages = useManagesToDos()
  const [detail, reload] = useLoaded(() => read<ToDoDetail>('todo/detail', toDo))
  useReports(toDo, detail?.userStatus === ToDoStatus.notSeen)

  const [isConfirming, confirmOnce] = useOneAtATime()

  const showInList = () => {
    if (detail) messageListPort.jumpTo(detail.seqId)
    onClose()
  }
  const confirm = () => {
    reportToDo(toDo, 'confirm')
    confirmOnce(async () => {
      if (await confirmToDo(toDo)) {
        getSingleInstance(StreamServices).getStream('UPDATE_TODO_USER_LIST').next()
      }
      // It may have ended meanwhile.
      await reload()
    })
  }
  const end = () =>
    ask({
      title: '结束待办',
      content: '结束后这条待办将不再继续收集',
      okText: '结束',
      okIsAsync: true,
      async onOk() {
        reportToDo(toDo, 'end')
        const hasEnded = await endToDo(toDo)
        const newest = await reload()
        return hasEnded || Boolean(newest?.status)
      },
    })
  return (
    <Dialog open model={false} width={520} title="待办" showFooter={false} onClose={onClose}>
      <div className={styles.message}>
        {detail ? <SourceMessage toDo={toDo} sequence={detail.seqId} /> : <Waiting />}
      </div>
      <button type="button" className={styles.source} onClick={showInList}>
        查看原消息
      </button>
      {manages && <DoneUsers toDo={toDo} />}
      {detail && <ToDoFooter {...{ detail, manages, isConfirming, confirm, end }} />}
    </Dialog>
  )
}

const Waiting = () => (
  <div className={styles.empty}>
    <Spinner />
  </div>
)

function SourceMessage({ toDo, sequence }: { toDo: ToDoIds; sequence: number }) {
  const isInside = useCheckIsLv1Inside()
  const message = useMessage(sequence)
  if (!message) return <Waiting />
  if (message.isRevoked) return <p className={styles.empty}>该消息已被撤回，暂不可查看</p>
  return (
    <MessageContainer
      message={message}
      firstChannelId={toDo.firstChannelId}
      secondChannelId={toDo.secondChannelId}
      origin={MessageOrigin.ToDoModal}
      isLv2Visitor={!isInside}
    />
  )
}

function useMessage(sequence: number): ChatListMessage | undefined {
  const [message, setMessage] = useState<ChatListMessage>()
  const load = async () => setMessage(await messageListPort.findCurrent(sequence))
  const start = useEffectEvent(load)
  useEffect(() => void start(), [])
  useRetries(message === undefined, load)
  return message
}

/** Tells who opened it, and the server that the user has seen it now. */
function useReports(toDo: ToDoIds, isNew: boolean) {
  const open = useEffectEvent(() => reportToDo(toDo))
  const view = useEffectEvent(() => viewToDo(toDo))
  useEffect(() => open(), [])
  useEffect(() => {
    if (isNew) view()
  }, [isNew])
}
