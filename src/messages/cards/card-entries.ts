import { isPlainObject } from 'es-toolkit'
import { isChatType, isPostType, isVoiceType } from '#common/channel-kinds'
import type { CloudCustomData } from '../custom-data'
import { CardBizType } from '../link-cards'

/** What the server knows of a link's target. Each kind of card has fields of its own. */
export interface CardData {
  url?: string
  /** Kind of the linked sub-channel. */
  secondChannelType?: number | string
  // biome-ignore lint/suspicious/noExplicitAny: the server's own, and each card checks its kind's
  [field: string]: any
}

export interface LinkCardEntry {
  bizType: number
  /** The link that the card stands for. */
  url?: string
  data: CardData
  /** The server has looked just now. */
  isReal?: boolean
}

const OLDER_KINDS = [
  ['room', CardBizType.roomCard],
  ['video', CardBizType.videoCard],
  ['post', CardBizType.postCard],
  ['topic', CardBizType.topicCard],
  ['firstChannel', CardBizType.firstChannelCard],
  ['secondChannel', CardBizType.secondChannelCard],
  ['game', CardBizType.gameCard],
  ['extraLink', CardBizType.commonCard],
] as const

/** The cards of a message, whose first link is given. */
export function cardEntriesOf({ card, customCard }: CloudCustomData, link = ''): LinkCardEntry[] {
  const found: unknown = card?.data
  const entries = Array.isArray(found) ? found.filter(isEntry) : []
  return entries.length > 0 ? entries : readOlderCards(customCard, link)
}

const isEntry = (entry: unknown): entry is LinkCardEntry =>
  isPlainObject(entry) && isPlainObject(entry.data)

/** Older messages have a record with a field for each kind. */
function readOlderCards(customCard: unknown, link: string): LinkCardEntry[] {
  if (!isPlainObject(customCard) || !link.startsWith('http')) return []
  return OLDER_KINDS.flatMap(([name, bizType]) => {
    const found = customCard[name]
    if (!isPlainObject(found)) return []
    const pictures = name === 'extraLink' && { icon: found.logo, picUrl: found.icon }
    const data: CardData = { ...found, ...pictures, url: found.url || link }
    return [{ bizType, url: String(data.url), data }]
  })
}

/** The kind of a link with a card, as analytics number it. */
export function codeOfCard({ data: { secondChannelType } }: LinkCardEntry): string {
  const type = Number(secondChannelType)
  if (isVoiceType(type)) return '10'
  if (isPostType(type)) return '9'
  return isChatType(type) ? '8' : '7'
}
