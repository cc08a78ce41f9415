import { useEffect, useRef } from 'react'
import * as v from 'valibot'
import { LotteryStatus } from '#common/lotteries'
import { dot } from '../../analytics/dots'
import { rowsOf } from '../../channels/channel-api'
import { CommonServices } from '../../channels/common-services'
import { usePages } from '../../channels/usePages'
import type { Place } from '../../channels/visit/place'
import { Avatar } from '../../components/Avatar/Avatar'
import { Empty } from '../../components/Empty/Empty'
import { Icon } from '../../components/Icon/Icon'
import { Spinner } from '../../components/Spinner/Spinner'
import { notify } from '../../components/ToastHost/notify'
import { useWhenSeen } from '../../components/useWhenSeen'
import { operationRequestServices } from '../../im/message-requests'
import { LotteryBox } from '../../messages/lotteries/LotteryBox'
import { LotteryDesc } from '../../messages/lotteries/LotteryDesc'
import { type Lottery, readLottery, winnersOf } from '../../messages/lotteries/lottery'
import { EmojiModalTab, showMessageDialog } from '../../messages/reactions/message-dialog'
import { getSingleInstance } from '../../services/service-look-up'
import { formatDay } from '../../text/times'
import { number, text } from '../../values/foreign'
import { describeRoom } from './describe-room'
import styles from './PublishLottery.module.css'

const Entry = v.object({
  hashUid: v.fallback(text, ''),
  headUrl: v.fallback(text, ''),
  nickname: v.fallback(text, ''),
  channelNickname: v.fallback(text, ''),
  createTime: v.fallback(number, 0),
  auditTime: v.fallback(number, 0),
  msgSeq: v.fallback(number, 0),
})

type HistoryEntry = v.InferOutput<typeof Entry> & { lottery: Lottery }

async function loadPage(room: Place, page: number): Promise<HistoryEntry[]> {
  const { firstChannelId, secondChannelId } = room
  const records = await rowsOf(
    operationRequestServices.getLotteryHistory(firstChannelId, secondChannelId, page),
  )
  const entries = records.map((record) => ({
    ...v.parse(Entry, record),
    lottery: readLottery(record),
  }))
  const people = entries.flatMap((entry) => [entry, ...winnersOf(entry.lottery)])
  getSingleInstance(CommonServices).rememberMembers(people)
  return entries
}

/** The lotteries of a room, the latest first. */
export function LotteryHistoryList({ room }: { room: Place }) {
  const { rows, isWhole, end } = usePages({
    search: '',
    load: (page) => loadPage(room, page),
    toKey: ({ lottery }) => lottery.lotteryId,
  })
  const list = useRef<HTMLDivElement>(null)
  useEffect(() => dot.view('11010220200I', describeRoom(room)), [room])
  const bottom = useWhenSeen<HTMLDivElement>(() => {
    if (list.current?.scrollTop) notify('info', '没有更多了～')
  }, isWhole)
  return (
    <div ref={list} className={styles.history}>
      {rows.map((entry) => (
        <HistoryRow key={entry.lottery.lotteryId} entry={entry} room={room} />
      ))}
      {isWhole && rows.length === 0 && (
        <Empty icon={<Icon type="empty-copy" size={136} />} emptyText="暂无抽奖记录" />
      )}
      {!isWhole && (
        <div ref={end} className={styles.waiting}>
          <Spinner />
        </div>
      )}
      <div ref={bottom} />
    </div>
  )
}

function HistoryRow({ entry, room }: { entry: HistoryEntry; room: Place }) {
  const { lottery, msgSeq, createTime, auditTime } = entry
  const isReviewed = lottery.status > LotteryStatus.rejected
  const open = (entryType: EmojiModalTab) => () =>
    showMessageDialog({ ...room, ID: '', msgSeq, lottery, entryType })
  return (
    <article className={styles.entry}>
      <Avatar src={entry.headUrl} size={42} alt="" />
      <div>
        <strong>{entry.channelNickname || entry.nickname}</strong>
        <time>{formatDay(isReviewed ? Math.ceil(auditTime) : createTime)}</time>
        <p>
          <LotteryDesc lottery={lottery} />
        </p>
        <LotteryBox
          lottery={lottery}
          onOpen={open(EmojiModalTab.CHECK_LOTTERY)}
          onShowWinners={open(EmojiModalTab.LOTTERY_WINNER_LIST)}
        />
      </div>
    </article>
  )
}
