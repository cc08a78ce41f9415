import { LotteryStatus } from '#common/lotteries'
import { Icon } from '../../components/Icon/Icon'
import card from '../cards/ActivityCard.module.css'
import styles from './Lottery.module.css'
import { type Lottery, MAX_SHOW_NUM, StatusMap, winnersOf } from './lottery'
import { PrizeList } from './PrizeList'
import { MoreWinner, Winner, WinnersHeading } from './Winner'

interface LotteryBoxProps {
  lottery: Lottery
  onOpen: () => void
  /** Where the whole list of winners can be opened at once. */
  onShowWinners?: () => void
}

/** A lottery as it stands among messages: how far it is, and what is or was to be won. */
export function LotteryBox({ lottery, onOpen, onShowWinners }: LotteryBoxProps) {
  const { status, detail } = lottery
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: its button does the same
    // biome-ignore lint/a11y/useKeyWithClickEvents: its button does the same
    <div className={`${card.card} ${styles.box}`} onClick={onOpen}>
      <div className={styles.head}>
        <Icon type="lottery" size={20} />
        <button type="button">我正在发起抽奖，点击查看</button>
        <span className={styles.status} data-status={status}>
          {StatusMap[status]}
        </span>
      </div>
      {status !== LotteryStatus.drawn && <PrizeList prizes={detail.prizeList} />}
      {status === LotteryStatus.drawn && (
        <section className={styles.list}>
          <WinnersHeading />
          {winnersOf(lottery)
            .slice(0, MAX_SHOW_NUM)
            .map((winner, index) => (
              // biome-ignore lint/suspicious/noArrayIndexKey: somebody may have won twice
              <Winner key={index} winner={winner} />
            ))}
          {detail.luckyUserTotal === 0 && <p className={styles.nobody}>暂无人中奖</p>}
          <MoreWinner total={detail.luckyUserTotal} onClick={onShowWinners} />
        </section>
      )}
    </div>
  )
}
