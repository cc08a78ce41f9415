import { isEmptyObject } from 'es-toolkit'
import { type RefObject, useEffect, useEffectEvent, useState } from 'react'
import { CommonServices } from '../../channels/common-services'
import { getSingleInstance } from '../../services/service-look-up'
import { useLoginStore } from '../../signin/my-user-info'
import { useAppSelector } from '../../store/app-hooks'
import type { EditorHandle } from '../editor/Editor'
import type { ReplyContext } from '../editor/editor-value'
import { EditorServices } from '../editor-services'
import type { ReplyRequest } from '../editor-state'

const NO_REPLY = {}

/** The message being answered. Asked for while the bar is closed, it is dropped. */
export function useReply(isEditable: boolean, editor: RefObject<EditorHandle | null>) {
  const asked = useAppSelector(({ editorStore }) => editorStore.reply)
  const ownId = useLoginStore('timUid')
  const [reply, setReply] = useState<ReplyRequest>()

  const take = useEffectEvent(() => {
    if (asked === reply) return
    if (isEmptyObject(asked)) {
      setReply(undefined)
    } else if (!isEditable) {
      getSingleInstance(EditorServices).setState('reply', reply ?? NO_REPLY)
    } else {
      const request = asked as ReplyRequest
      setReply(request)
      const { prefix, id, name } = request
      if (id === ownId) editor.current?.focus()
      else editor.current?.insertChip({ prefix, id, name, channelNickname: nicknameOf(id) })
    }
  })
  // biome-ignore lint/correctness/useExhaustiveDependencies: each request is taken once
  useEffect(take, [asked])
  useEffect(() => () => getSingleInstance(EditorServices).setState('reply', NO_REPLY), [])

  const context: ReplyContext = {
    message: reply?.message,
    channelNickname: reply ? nicknameOf(reply.id) : '',
  }
  const endReply = () => getSingleInstance(EditorServices).setState('reply', NO_REPLY)
  return { reply, context, endReply }
}

/** In the channel. */
const nicknameOf = (hashUid: string): string =>
  getSingleInstance(CommonServices).getMemberInfo(hashUid)?.channelNickname ?? ''
