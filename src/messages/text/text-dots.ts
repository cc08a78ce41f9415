import { type RefObject, useCallback, useEffect, useEffectEvent } from 'react'
import { watchExposure } from '../../analytics/TrackerExposure'
import type { ChatListMessage } from '../chat-list-message'
import { isFirstExposure } from '../exposed-messages'
import { CLICKED, reportMessage, SHOWN } from '../message-dots'
import type { TextPayloadPart } from './parts'
import type { HandleItemClick } from './TextPayloadArray'

interface Room {
  firstChannelId: number
  secondChannelId: number
}

const UNTIL_READ = 800

/** Kinds of text, as analytics number them. */
const KINDS = { '#': '4', link: '7', other: '1' }
const PLAIN_LINK = '6'

/** Tells analytics that a text was read, once in a visit, and gives what tells of its clicks. */
export function useTextDots(
  message: ChatListMessage,
  parts: readonly TextPayloadPart[],
  box: RefObject<HTMLElement | null>,
  room: Room,
): HandleItemClick {
  const isSent = message.status === 'success'
  const tellRead = useEffectEvent(() => {
    const first = parts.find(({ type }) => type !== 'br')
    if (!first || !isFirstExposure(message.ID)) return
    const _m_type = first.type === '#' || first.type === 'link' ? KINDS[first.type] : KINDS.other
    reportMessage({ ...room, id: message.ID }, SHOWN, { _m_type })
  })
  useEffect(() => {
    if (!isSent || !box.current) return
    let timer: ReturnType<typeof setTimeout> | undefined
    const end = watchExposure(box.current, () => {
      timer ??= setTimeout(tellRead, UNTIL_READ)
    })
    return () => {
      end()
      clearTimeout(timer)
    }
  }, [isSent, box])

  const { firstChannelId, secondChannelId } = room
  return useCallback(
    (kind) => {
      if (message.status === 'unSend') return
      const _m_type = { '#': KINDS['#'], '@': KINDS.other, link: PLAIN_LINK }[kind]
      const place = { firstChannelId, secondChannelId, id: message.ID }
      reportMessage(place, CLICKED, { _m_type, _click_results: '1' })
    },
    [message, firstChannelId, secondChannelId],
  )
}
