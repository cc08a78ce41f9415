import type { ComponentType } from 'react'
import { CardBizType } from '#common/link-cards'
import styles from './Cards.module.css'
import { ChannelLinkCard } from './ChannelLinkCard'
import { CommonCard } from './CommonCard'
import { type CardData, codeOfCard, type LinkCardEntry } from './card-entries'
import { GameDownloadLink } from './GameDownloadLink'
import { RoomLink } from './RoomLink'
import { TopicLinkCard } from './TopicLinkCard'
import { VeboLink } from './VeboLink'
import { VideoLink } from './VideoLink'

export interface CardProps {
  details: CardData
  /** Of the message. */
  ID: string
}

const CARD_BIZ_TYPE_MAP: Readonly<Record<number, ComponentType<CardProps>>> = {
  [CardBizType.roomCard]: RoomLink,
  [CardBizType.videoCard]: VideoLink,
  [CardBizType.postCard]: VeboLink,
  [CardBizType.topicCard]: TopicLinkCard,
  [CardBizType.firstChannelCard]: ChannelLinkCard,
  [CardBizType.secondChannelCard]: ChannelLinkCard,
  [CardBizType.gameCard]: GameDownloadLink,
  [CardBizType.commonCard]: CommonCard,
  [CardBizType.innerCard]: CommonCard,
}

interface IdentifiableLinkMessageCardProps {
  entries: readonly LinkCardEntry[]
  ID: string
  /** Told the kind of the card's target, as analytics number it. */
  dotClick: (code: string) => void
}

/** What stands behind the links of a message. */
export const IdentifiableLinkMessageCard = ({
  entries,
  ID,
  dotClick,
}: IdentifiableLinkMessageCardProps) =>
  entries.map((entry, index) => {
    const Card = CARD_BIZ_TYPE_MAP[entry.bizType]
    if (!Card) return null
    return (
      // biome-ignore lint/a11y/noStaticElementInteractions: it only hears what the card itself does
      // biome-ignore lint/a11y/useKeyWithClickEvents: it only hears what the card itself does
      <div
        // biome-ignore lint/suspicious/noArrayIndexKey: the cards of a message have no other name
        key={index}
        className={styles.entry}
        onClick={() => dotClick(codeOfCard(entry))}
      >
        <Card details={detailsOf(entry)} ID={ID} />
      </div>
    )
  })

const detailsOf = ({ bizType, data, url, isReal }: LinkCardEntry): CardData =>
  bizType === CardBizType.commonCard ? data : { ...data, url, ...(isReal && { isReal: 'yes' }) }
