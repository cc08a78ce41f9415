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
    getSingleInstance(ChatContentServices).delMessageData(ID, false)
    send(message)
  })
  useEffect(() => {
    if (!('ID' in request)) return
    if (!isEditable) {
      forget()
      return
    }
    return modalConfirm({
      title: '提示',
      content: '是否重新发送该条信息?',
      onOk: () => sendAgain(request as ResendRequest),
      onClose: forget,
    })
  }, [request, isEditable])
  useEffect(() => forget, [])
}
