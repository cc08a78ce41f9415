import { useEffect, useMemo } from 'react'
import card from '../cards/ActivityCard.module.css'
import type { MessageBodyProps } from '../message-bodies'
import { CLICKED, reportMessage, SHOWN } from '../message-dots'
import { messageListPort } from '../message-list-port'
import { MessageOrigin } from '../message-origin'
import { EmojiModalTab, showMessageDialog } from '../reactions/message-dialog'
import { getLotteryPayload } from '../text/custom-payloads'
import { LotteryBox } from './LotteryBox'
import { LotteryDesc } from './LotteryDesc'
import { readLottery } from './lottery'

const KIND = { _m_type: '5' }

/** Announces a lottery, and shows in the end who has won. */
export function LotteryCard({ message, origin, ...room }: MessageBodyProps) {
  const { ID, sequence } = message
  const lottery = useMemo(() => readLottery(getLotteryPayload(message)), [message])
  const { firstChannelId, secondChannelId } = room
  useEffect(() => {
    if (origin !== MessageOrigin.MessageList) return
    reportMessage({ firstChannelId, secondChannelId, id: ID }, SHOWN, KIND)
  }, [origin, firstChannelId, secondChannelId, ID])

  const open = () => {
    if (origin === MessageOrigin.ToDoModal) return
    if (origin === MessageOrigin.TopPanel) {
      messageListPort.jumpTo(sequence)
      return
    }
    reportMessage({ ...room, id: ID }, CLICKED, KIND)
    const entryType = EmojiModalTab.CHECK_LOTTERY
    showMessageDialog({ ...room, ID, msgSeq: sequence, lottery, entryType })
  }
  return (
    <div className={card.message}>
      <LotteryDesc lottery={lottery} />
      <LotteryBox lottery={lottery} onOpen={open} />
    </div>
  )
}
