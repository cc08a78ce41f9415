import { useEffect, useSyncExternalStore } from 'react'
import { isVoiceType } from '#common/channel-kinds'
import { streamDot } from '../../analytics/dots'
import { useMyMessageHintByID } from '../../channels/rooms/my-message-hints'
import { selectGroupBySubChannelId } from '../../channels/rooms/sub-channel-views'
import { useSecondChannelInfoByID } from '../../channels/rooms/sub-channels'
import { useService } from '../../services/service-look-up'
import { getStore } from '../../store/app-store'
import { chatMessageService } from '../chat-message-service'
import styles from './Anchors.module.css'
import { type Anchor, AnchorServices, sequenceOf } from './anchor-services'
import { NoReadMessage } from './NoReadMessage'

interface Room {
  firstChannelId: number
  secondChannelId: number
}

const useList = () =>
  useSyncExternalStore(chatMessageService.subscribeUpdate, chatMessageService.getData)

/** Where messages lie that the user should see. */
export function HintComponent({ secondChannelId }: Room) {
  const service = useService(AnchorServices)
  const hint = useMyMessageHintByID(secondChannelId)
  const room = useSecondChannelInfoByID(secondChannelId)
  const { lastNewSeq, messageUpdateStatus } = useList()
  useEffect(() => service.visit(secondChannelId), [service, secondChannelId])
  // biome-ignore lint/correctness/useExhaustiveDependencies: rows come and go with the list
  useEffect(
    () => service.followSeen(secondChannelId),
    [service, secondChannelId, hint, messageUpdateStatus],
  )

  const hasLottery = room?.lotteryStatus && !isVoiceType(room.secondChannelType)
  const lottery = hasLottery ? room.latestLotterySeqId : undefined
  useEffect(() => {
    if (lottery) service.showLottery(secondChannelId, lottery)
  }, [lottery, service, secondChannelId])

  const jumpTo = (anchor: Anchor) => () => service.jumpTo(secondChannelId, anchor)
  const mention = sequenceOf(hint, 'atMe')
  // Voice rooms don't show what was written before one came.
  const isInHistory = (sequence: number) =>
    sequence > 0 && sequence >= chatMessageService.room.oldest
  return (
    <div className={styles.anchors}>
      {isInHistory(sequenceOf(hint, 'history')) && (
        <NoReadMessage
          type="history"
          noReadNum={hint?.historyNoReadNum ?? 0}
          handleEvent={jumpTo('history')}
        />
      )}
      {/* A message that is still to come is told of below. */}
      {isInHistory(mention) && mention <= lastNewSeq && (
        <button type="button" className={styles.tip} onClick={jumpTo('atMe')}>
          有人@我
        </button>
      )}
      {sequenceOf(hint, 'lottery') > 0 && (
        <button type="button" className={styles.tip} onClick={jumpTo('lottery')}>
          正在抽奖
        </button>
      )}
    </div>
  )
}

/** Leads back to the newest message, and counts those that came meanwhile. */
export function NewestHint({ firstChannelId, secondChannelId }: Room) {
  const service = useService(AnchorServices)
  const { isLastPage, isReadying, newNoReadNum } = useList()
  const isAtBottom = useSyncExternalStore(chatMessageService.subscribeSteps, () =>
    chatMessageService.getProp('scrollIsBottom'),
  )
  if (isReadying || (isAtBottom && isLastPage && newNoReadNum === 0)) return null
  const jump = () => {
    if (!service.jumpToNewest() || newNoReadNum === 0) return
    const groupId = selectGroupBySubChannelId(getStore().getState(), secondChannelId)
    streamDot.click('170102203007', {
      _pinid: firstChannelId,
      _s_pinid: secondChannelId,
      _com_type: '1',
      _group_id: String(groupId ?? ''),
    })
  }
  return (
    <div className={styles.newest}>
      <NoReadMessage type="new" noReadNum={newNoReadNum} handleEvent={jump} />
    </div>
  )
}
