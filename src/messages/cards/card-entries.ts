import { isPlainObject, mapValues, pickBy } from 'es-toolkit'
import * as v from 'valibot'
import { isChatType, isPostType, isVoiceType } from '#common/channel-kinds'
import { CardBizType } from '#common/link-cards'
import { lineOf, number, optional, text, textOf } from '../../values/foreign'
import type { CloudCustomData } from '../custom-data'

/** Whole, since without its end an address leads elsewhere. Nor does it take long to draw. */
const ADDRESS = /^[!-~]+$/
const fieldOf = (value: unknown) => (ADDRESS.test(textOf(value)) ? textOf(value) : lineOf(value))

/**
 * What is known of a link's target. Each kind of card has fields of its own, all of them texts or
 * numbers; what is empty or 0 is missing.
 */
const CardData = v.pipe(
  v.record(v.string(), v.unknown()),
  v.transform(
    (fields): Partial<Record<string, string>> =>
      pickBy(
        mapValues(fields, (value) => (value ? fieldOf(value) : '')),
        Boolean,
      ),
  ),
)

const LinkCardEntry = v.object({
  bizType: number,
  /** The link that the card stands for. */
  url: optional(text),
  data: CardData,
  /** The server has looked just now. */
  isReal: optional(v.boolean()),
})

const OlderCards = v.fallback(v.record(v.string(), optional(CardData)), {})

export type CardData = v.InferOutput<typeof CardData>
export type LinkCardEntry = v.InferOutput<typeof LinkCardEntry>

/** Each may ask the server something, once for every reader. */
const MOST_CARDS = 20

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
  const { data: found } = isPlainObject(card) ? card : {}
  const entries = (Array.isArray(found) ? found : []).slice(0, MOST_CARDS).flatMap((entry) => {
    const read = v.safeParse(LinkCardEntry, entry)
    return read.success ? read.output : []
  })
  return entries.length > 0 ? entries : readOlderCards(customCard, link)
}

/** Older messages have a record with a field for each kind. */
function readOlderCards(customCard: unknown, link: string): LinkCardEntry[] {
  if (!link.startsWith('http')) return []
  const cards = v.parse(OlderCards, customCard)
  return OLDER_KINDS.flatMap(([name, bizType]) => {
    const found = cards[name]
    if (!found) return []
    const pictures = name === 'extraLink' && { icon: found.logo, picUrl: found.icon }
    const data: CardData = { ...found, ...pictures, url: found.url || link }
    return [{ bizType, url: data.url, data }]
  })
}

/** The kind of a link with a card, as analytics number it. */
export function codeOfCard({ data: { secondChannelType } }: LinkCardEntry): string {
  const type = Number(secondChannelType)
  if (isVoiceType(type)) return '10'
  if (isPostType(type)) return '9'
  return isChatType(type) ? '8' : '7'
}
