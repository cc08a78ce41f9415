import { useEffect, useEffectEvent } from 'react'
import { TrackerExposure } from '../../analytics/TrackerExposure'
import { useCheckIsLv1Visitor } from '../../channels/me/membership'
import { Empty } from '../../components/Empty/Empty'
import { Icon, type IconType } from '../../components/Icon/Icon'
import { IconButton } from '../../components/IconButton/IconButton'
import { Spin } from '../../components/Spin/Spin'
import { useService } from '../../services/service-look-up'
import { useRetries } from '../../timing/useRetries'
import { PinnedMessage } from './PinnedMessage'
import styles from './Pins.module.css'
import { pinDots } from './pin-dots'
import { useTopData } from './top-message'
import { type Room, TopMessageServices } from './top-message-services'

/** The next page is asked for so many messages before the end. */
const EARLY = 5

/** The pinned message and those before it. */
export function ExpandPanel(room: Room) {
  const { firstChannelId, secondChannelId } = room
  const { currentTopMsgData, topMessageList, topMsgSeq, total, historyStatus } = useTopData()
  const service = useService(TopMessageServices)
  const isLv2Visitor = useCheckIsLv1Visitor()
  useEffect(() => {
    // What the pinned message announces may have happened since.
    service.getCurrent({ firstChannelId, secondChannelId })
    service.loadHistory({ firstChannelId, secondChannelId })
  }, [service, firstChannelId, secondChannelId])
  useRetries(historyStatus === 'failed', () => service.loadMore(room))
  const tellShown = useEffectEvent(() => {
    for (const message of topMessageList) pinDots.earlierPinShown(room, message)
  })
  // biome-ignore lint/correctness/useExhaustiveDependencies: told again with each change
  useEffect(() => tellShown(), [topMessageList])

  const isWaiting = historyStatus !== 'idle'
  const isEmpty = !currentTopMsgData && topMessageList.length === 0
  const hasMore = topMsgSeq.length < total && !isWaiting
  const shared = { room, isLv2Visitor }
  return (
    // biome-ignore lint/a11y/useKeyWithClickEvents: only clicks beside it close the panel
    <section
      className={styles.panel}
      aria-label="置顶消息"
      onClick={(event) => event.stopPropagation()}
    >
      <IconButton
        label="收起"
        className={styles.close ?? ''}
        onClick={() => service.closeExpandPanel()}
      >
        <Icon type="icon_top_close" size={20} />
      </IconButton>
      <div className={styles.pins}>
        {currentTopMsgData && (
          <>
            <Heading icon="icon_top_new">置顶消息</Heading>
            <PinnedMessage {...shared} message={currentTopMsgData} />
          </>
        )}
        {topMessageList.length > 0 && <Heading icon="icon_top_new2">历史置顶消息</Heading>}
        {topMessageList.map((message, index) => (
          <div key={message.sequence}>
            <PinnedMessage {...shared} message={message} isHistoryTop />
            {hasMore && index === Math.max(topMessageList.length - EARLY, 0) && (
              <TrackerExposure exportCallback={() => service.loadMore(room)}>
                <div className={styles.sentinel} />
              </TrackerExposure>
            )}
          </div>
        ))}
        {isWaiting && <Spin show hasBlack={false} />}
        {isEmpty && !isWaiting && <Empty emptyText="暂无置顶消息" />}
      </div>
    </section>
  )
}

const Heading = ({ icon, children }: { icon: IconType; children: string }) => (
  <h2 className={styles.heading}>
    <Icon type={icon} size={20} />
    {children}
  </h2>
)
