import Pagination from '@mui/material/Pagination'
import { useRef, useState } from 'react'
import { replyOf } from '../../channels/channel-api'
import { useLoaded } from '../../channels/useLoaded'
import { Empty } from '../../components/Empty/Empty'
import { Icon } from '../../components/Icon/Icon'
import { IconButton } from '../../components/IconButton/IconButton'
import { Spinner } from '../../components/Spinner/Spinner'
import { downloadExcel } from '../../files/spreadsheets'
import { operationRequestServices } from '../../im/message-requests'
import { numberOf } from '../../values/foreign'
import { EmojiModalTab, type MessageTabProps, showMessageDialog } from '../reactions/message-dialog'
import styles from './Lottery.module.css'
import { readWinners } from './lottery'
import { WinnerListContent } from './WinnerListContent'

/** Everybody who has won, page by page. */
export function WinnersTab({ request }: MessageTabProps) {
  const { secondChannelId, lottery } = request
  const lotteryId = lottery?.lotteryId ?? ''
  const chosen = useRef(1)
  const [current, setCurrent] = useState(chosen.current)
  const [page, reload] = useLoaded(async () => {
    const reply = await replyOf(
      operationRequestServices.getLotteryPrize(secondChannelId, lotteryId, chosen.current),
    )
    const { records, pages, showDownloadBtn } = Object(reply?.data)
    return (
      reply && {
        ...reply,
        data: {
          winners: readWinners(records),
          pages: numberOf(pages) || 0,
          isOffered: Boolean(showDownloadBtn),
        },
      }
    )
  })
  const choose = (number: number) => {
    chosen.current = number
    setCurrent(number)
    reload()
  }
  return (
    <div className={styles.tab}>
      <div className={styles.bar}>
        <IconButton
          label="返回"
          onClick={() => showMessageDialog({ ...request, entryType: EmojiModalTab.CHECK_LOTTERY })}
        >
          <Icon type="back" size={20} />
        </IconButton>
        <h2>中奖名单</h2>
        {page?.isOffered && page.pages > 0 && (
          <button
            type="button"
            className={styles.download}
            onClick={() =>
              downloadExcel(
                operationRequestServices.downloadLotteryUserList(secondChannelId, lotteryId),
              )
            }
          >
            下载
          </button>
        )}
      </div>
      <div className={styles.everybody}>
        {page ? (
          <WinnerListContent list={page.winners} empty={<Empty emptyText="暂无人中奖" />} />
        ) : (
          <div className={styles.waiting}>
            <Spinner />
          </div>
        )}
      </div>
      {page && page.pages > 1 && (
        <Pagination
          className={styles.pages ?? ''}
          shape="rounded"
          variant="outlined"
          count={page.pages}
          page={current}
          getItemAriaLabel={(type, number) =>
            type === 'page' ? `第${number}页` : type === 'next' ? '下一页' : '上一页'
          }
          onChange={(_event, number) => choose(number)}
        />
      )}
    </div>
  )
}
