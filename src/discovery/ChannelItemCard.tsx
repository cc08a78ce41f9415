import { useEffect, useEffectEvent, useRef } from 'react'
import { ChannelType } from '#common/channel-kinds'
import { watchExposure } from '../analytics/TrackerExposure'
import { defaultChannelBanner } from '../components/default-pictures'
import { Image } from '../components/Image/Image'
import { formatUnit } from '../text/counts'
import styles from './ChannelItemCard.module.css'
import { useDiscoverChannelDetailById } from './discover'
import { discoveryDots } from './discovery-dots'
import { openChannel } from './open-channel'

const MOST_TAGS = 2

interface ChannelItemCardProps {
  id: number
  /** The search that it was found by. */
  searchWords: string
  /** In the grid, from 1. */
  sortIndex: number
}

export function ChannelItemCard({ id, searchWords, sortIndex }: ChannelItemCardProps) {
  const channel = useDiscoverChannelDetailById(id)
  const card = useRef<HTMLButtonElement>(null)
  const place = channel && { channel, isFound: Boolean(searchWords), position: sortIndex }
  const tellSeen = useEffectEvent(() => place && discoveryDots.cardSeen(place))
  // biome-ignore lint/correctness/useExhaustiveDependencies: seen anew as the result of a search
  useEffect(
    () => (card.current ? watchExposure(card.current, () => tellSeen()) : undefined),
    [searchWords],
  )
  if (!place) return null

  const { firstChannelName, recommendMsg, recommendTags = [], joinNum = 0 } = channel
  function click() {
    if (place) discoveryDots.cardClicked(place)
    openChannel(id).catch((error) => console.error('goto channel error', error))
  }
  return (
    <li>
      <button ref={card} type="button" className={styles.card} onClick={click}>
        <Image
          src={channel.cardBgImage}
          defaultSrc={defaultChannelBanner}
          className={styles.banner}
        />
        <span className={styles.avatar}>
          <Image src={channel.headUrl} />
          {channel.firstChannelType === ChannelType.diamond && (
            <i className={styles.diamond} role="img" aria-label="钻石频道" />
          )}
        </span>
        <b className={styles.name}>{firstChannelName || '--'}</b>
        <span className={styles.message}>{recommendMsg}</span>
        {recommendTags.length > 0 && (
          <span className={styles.tags}>
            {recommendTags.slice(0, MOST_TAGS).map((tag) => (
              <span key={tag}>{tag}</span>
            ))}
          </span>
        )}
        <span className={styles.count}>
          {formatUnit(joinNum)}成员
          {channel.isJoin === 1 && <span className={styles.joined}>已加入</span>}
        </span>
      </button>
    </li>
  )
}
