import { useEffect, useSyncExternalStore } from 'react'
import { isVoiceType } from '#common/channel-kinds'
import { useMyMessageHintByID } from '../../channels/rooms/my-message-hints'
import { useSecondChannelInfoByID } from '../../channels/rooms/sub-channels'
import { useService } from '../../services/service-look-up'
import { chatMessageService } from '../chat-message-service'
import { reportInput, typeOfRoom } from '../input/input-dots'
import styles from './Anchors.module.css'
import { type Anchor, AnchorServices, sequenceOf } from './anchor-services'
import { NoReadMessage } from './NoReadMessage'

interface Room {
  firstChannelId: number
  secondChannelId: number
}

/** What a click leads to. */
const MESSAGES = '1'
const MENTION = '2'

function reportJump(room: Room, _com_type: string) {
  const type = typeOfRoom(room)
  const voice = isVoiceType(Number(type)) && { _channel_type: type }
  reportInput(room, '170102203007', { _com_type, ...voice })
}

const useList = () =>
  useSyncExternalStore(chatMessageService.subscribeUpdate, chatMessageService.getData)

/** Where messages lie that the user should see. */
export function HintComponent(place: Room) {
  const { secondChannelId } = place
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

  const isVoice = isVoiceType(room?.secondChannelType)
  const hasLottery = room?.lotteryStatus && !isVoice
  const lottery = hasLottery ? room.latestLotterySeqId : undefined
  useEffect(() => {
    if (lottery) service.showLottery(secondChannelId, lottery)
  }, [lottery, service, secondChannelId])

  const jumpTo = (anchor: Anchor) => () => {
    if (!service.jumpTo(secondChannelId, anchor) || !isVoice) return
    reportJump(place, anchor === 'atMe' ? MENTION : MESSAGES)
  }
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
export function NewestHint(place: Room) {
  const service = useService(AnchorServices)
  const { isLastPage, isReadying, newNoReadNum } = useList()
  const isAtBottom = useSyncExternalStore(chatMessageService.subscribeSteps, () =>
    chatMessageService.getProp('scrollIsBottom'),
  )
  if (isReadying || (isAtBottom && isLastPage && newNoReadNum === 0)) return null
  const jump = () => {
    if (service.jumpToNewest() && newNoReadNum > 0) reportJump(place, MESSAGES)
  }
  return (
    <div className={styles.newest}>
      <NoReadMessage type="new" noReadNum={newNoReadNum} handleEvent={jump} />
    </div>
  )
}
