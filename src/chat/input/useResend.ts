import { useEffect, useEffectEvent } from 'react'
import { modalConfirm } from '../../components/ConfirmDialog/modal-confirm'
import { getSingleInstance } from '../../services/service-look-up'
import { useAppSelector } from '../../store/app-hooks'
import { ChatContentServices } from '../chat-content-services'
import { EditorServices } from '../editor-services'
import type { ResendRequest } from '../editor-state'
import type { ChatMessage } from './send-message'

const forget = () => getSingleInstance(EditorServices).setState('reSendMessage', {})

/** Asks before a failed message is sent again. The request ends with the question and the room. */
export function useResend(isEditable: boolean, send: (message: ChatMessage) => void) {
  const request = useAppSelector(({ editorStore }) => editorStore.reSendMessage)
  const sendAgain = useEffectEvent(({ ID, ...message }: ResendRequest) => {
    if (!isEditable) return
    getSingleInstance(ChatContentServices).delMessageData(ID, false)
    send(message)
  })
  const ask = useEffectEvent(() => {
    if (!('ID' in request)) return undefined
    if (isEditable) {
      return modalConfirm({
        title: '提示',
        content: '是否重新发送该条信息?',
        onOk: () => sendAgain(request as ResendRequest),
        onClose: forget,
      })
    }
    forget()
    return undefined
  })
  // Once for each request: a question that was closed in passing doesn't come back.
  // biome-ignore lint/correctness/useExhaustiveDependencies: each request is a new one
  useEffect(() => ask(), [request])
  useEffect(() => forget, [])
}
