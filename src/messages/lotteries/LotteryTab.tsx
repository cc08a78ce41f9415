import { useEffect, useState } from 'react'
import { LotteryStatus } from '#common/lotteries'
import { streamDot } from '../../analytics/dots'
import { replyOf } from '../../channels/channel-api'
import { useLoaded } from '../../channels/useLoaded'
import { EndButton } from '../../components/Dialog/EndButton'
import { Spinner } from '../../components/Spinner/Spinner'
import { notify } from '../../components/ToastHost/notify'
import { downloadExcel } from '../../files/spreadsheets'
import { operationRequestServices } from '../../im/message-requests'
import { useMountedSignal } from '../../timing/useMountedSignal'
import { CLICKED, describePlace, SHOWN } from '../message-dots'
import {
  EmojiModalTab,
  type MessageDialogRequest,
  type MessageTabProps,
  showMessageDialog,
} from '../reactions/message-dialog'
import { CodeHint } from './CodeHint'
import styles from './Lottery.module.css'
import { LotteryDesc } from './LotteryDesc'
import { describeStatus, joinStateOf, MAX_SHOW_NUM, readLottery, winnersOf } from './lottery'
import { PrizeList } from './PrizeList'
import { MoreWinner, WinnersHeading } from './Winner'
import { WinnerListContent } from './WinnerListContent'

/** Tells analytics that the lottery was looked at, or its button clicked. */
function report({ ID: id, ...room }: MessageDialogRequest, event_id: number) {
  const { _zpindao_type: _, ...ext } = describePlace({ ...room, id })
  streamDot.report('11010220200G', event_id, ext)
}

/** A lottery as it is now, which the user can join here. */
export function LotteryTab({ request, close }: MessageTabProps) {
  const { firstChannelId, secondChannelId, lottery: opened } = request
  const names = { firstChannelId, secondChannelId, lotteryId: opened?.lotteryId }
  const [record, reload] = useLoaded(async () => {
    const reply = await replyOf(operationRequestServices.getLotteryDetails(names))
    return reply && { ...reply, data: readLottery(reply.data) }
  })
  const [isJoining, setJoining] = useState(false)
  const getSignal = useMountedSignal()
  useEffect(() => report(request, SHOWN), [request])
  if (!record) {
    return (
      <div className={styles.waiting}>
        <Spinner />
      </div>
    )
  }

  const joinState = joinStateOf(record)
  const join = async () => {
    report(request, CLICKED)
    if (!joinState?.isOpen || isJoining) return
    setJoining(true)
    const reply = await replyOf(operationRequestServices.joinLottery(names))
    setJoining(false)
    const hasJoined = reply?.error === 0 && Boolean(Object(reply.data).join)
    if (hasJoined) {
      notify('success', '参与成功')
      // By then the dialog may show another lottery.
      if (!getSignal().aborted) close()
      return
    }
    notify('info', (reply?.error && reply.msg) || '参与失败')
    // It may have been drawn meanwhile.
    reload()
  }
  return (
    <div className={styles.tab}>
      <div className={styles.content}>
        <p className={styles.state} data-status={record.status}>
          {describeStatus(record)}
        </p>
        {record.status === LotteryStatus.drawn && (
          <section className={styles.list}>
            <WinnersHeading />
            <WinnerListContent list={winnersOf(record)} max={MAX_SHOW_NUM} />
            <MoreWinner
              total={record.detail.luckyUserTotal}
              onClick={() => {
                const entryType = EmojiModalTab.LOTTERY_WINNER_LIST
                showMessageDialog({ ...request, lottery: record, entryType })
              }}
            />
          </section>
        )}
        <section className={styles.list}>
          <h3>抽奖说明</h3>
          <p>
            <LotteryDesc lottery={record} />
          </p>
        </section>
        <PrizeList
          prizes={record.detail.prizeList}
          describe={(prize) =>
            Boolean(prize.showVirtualCode) && (
              <CodeHint>
                <span className={styles.codeHead}>
                  发放详情
                  <button
                    type="button"
                    onClick={() =>
                      downloadExcel(
                        operationRequestServices.downloadVirtualCodeExcel(
                          secondChannelId,
                          record.lotteryId,
                          prize.prizeOrder,
                        ),
                      )
                    }
                  >
                    下载
                  </button>
                </span>
                <p>已发放：{prize.virtualCodeSendNum}</p>
                <p>未发放：{prize.virtualCodeRemain}</p>
              </CodeHint>
            )
          }
        />
        <p className={styles.note}>概率说明: 中奖概率=奖品数量（获奖人数）/总参与人数</p>
      </div>
      {joinState && (
        <EndButton
          className={styles.join}
          aria-disabled={!joinState.isOpen}
          loading={isJoining}
          onClick={join}
        >
          {joinState.text}
        </EndButton>
      )}
    </div>
  )
}
