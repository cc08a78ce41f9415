import { type RefObject, useCallback, useEffect, useEffectEvent } from 'react'
import { pczvsub } from '../../analytics/pczvsub'
import { watchExposure } from '../../analytics/TrackerExposure'
import { selectGroupBySubChannelId } from '../../channels/sub-channel-views'
import { selectSubChannelInfoById } from '../../channels/sub-channels'
import { getStore } from '../../store/app-store'
import type { ChatListMessage } from '../chat-list-message'
import { isFirstExposure } from '../exposed-messages'
import type { TextPayloadPart } from './parts'
import type { HandleItemClick } from './TextPayloadArray'

interface Room {
  firstChannelId: number
  secondChannelId: number
}

const UNTIL_READ = 800
const SHOWN = 3
const CLICKED = 1

/** Kinds of text, as analytics number them. */
const KINDS = { '#': '4', link: '7', other: '1' }
const PLAIN_LINK = '6'

function report(message: ChatListMessage, room: Room, event_id: number, ext: object) {
  const state = getStore().getState()
  const { firstChannelId, secondChannelId } = room
  pczvsub({
    action_code: '200500J0100U',
    event_id,
    type: 1,
    ext: {
      _pinid: String(firstChannelId),
      _s_pinid: String(secondChannelId),
      _m_id: message.ID,
      _group_id: String(selectGroupBySubChannelId(state, secondChannelId) ?? ''),
      _zpindao_type: String(
        selectSubChannelInfoById(state, secondChannelId)?.secondChannelType ?? '',
      ),
      ...ext,
    },
  })
}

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
    report(message, room, SHOWN, { _m_type })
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
      const place = { firstChannelId, secondChannelId }
      report(message, place, CLICKED, { _m_type, _click_results: '1' })
    },
    [message, firstChannelId, secondChannelId],
  )
}
