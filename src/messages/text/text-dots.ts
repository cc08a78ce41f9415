import { type RefObject, useCallback, useEffect, useEffectEvent } from 'react'
import { watchExposure } from '../../analytics/TrackerExposure'
import { useService } from '../../services/service-look-up'
import { codeOfCard, type LinkCardEntry } from '../cards/card-entries'
import type { ChatListMessage } from '../chat-list-message'
import { isFirstExposure } from '../exposed-messages'
import { LinkIdentiyServices } from '../link-identiy-services'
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

const [IN_TEXT, ON_CARD] = ['1', '2']

type Cards = readonly LinkCardEntry[]

const codeOfTarget = (cards: Cards, link: string | undefined): string | undefined => {
  const card = cards.find(({ url }) => url !== undefined && url === link)
  return card && codeOfCard(card)
}

/** Tells analytics that a text was read, once in a visit, and gives what tells of its clicks. */
export function useTextDots(
  message: ChatListMessage,
  parts: readonly TextPayloadPart[],
  cards: Cards,
  box: RefObject<HTMLElement | null>,
  room: Room,
): { reportClick: HandleItemClick; reportCardClick: (code: string) => void } {
  const isSent = message.status === 'success'
  const tellRead = useEffectEvent(() => {
    const first = parts.find(({ type }) => type !== 'br')
    if (!first || !isFirstExposure(message.ID)) return
    const kind = first.type === '#' || first.type === 'link' ? KINDS[first.type] : KINDS.other
    const _m_type = (first.type === 'link' && codeOfTarget(cards, first.link)) || kind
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
  const report = useCallback(
    (_m_type: string, _click_results: string) => {
      if (message.status === 'unSend') return
      const place = { firstChannelId, secondChannelId, id: message.ID }
      reportMessage(place, CLICKED, { _m_type, _click_results })
    },
    [message, firstChannelId, secondChannelId],
  )
  const links = useService(LinkIdentiyServices)
  const reportClick = useCallback<HandleItemClick>(
    (kind, clicked) => {
      const isKnown = (link: string) => links.checkOffsiteLink(link) || links.checkZervaLink(link)
      const linkKind = () =>
        codeOfTarget(cards, clicked?.link) ??
        (isKnown(clicked?.link ?? '') ? KINDS.link : PLAIN_LINK)
      report(kind === 'link' ? linkKind() : kind === '#' ? KINDS['#'] : KINDS.other, IN_TEXT)
    },
    [cards, links, report],
  )
  return { reportClick, reportCardClick: (code) => report(code, ON_CARD) }
}
