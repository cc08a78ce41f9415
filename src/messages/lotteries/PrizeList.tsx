import type { ReactNode } from 'react'
import styles from './Lottery.module.css'
import type { LotteryPrize } from './lottery'

interface PrizeListProps {
  prizes: readonly LotteryPrize[]
  /** What else is to be said of a prize. */
  describe?: (prize: LotteryPrize) => ReactNode
}

export const PrizeList = ({ prizes, describe }: PrizeListProps) => (
  <section className={styles.list}>
    <h3>奖品列表</h3>
    {prizes.map((prize, index) => (
      // biome-ignore lint/suspicious/noArrayIndexKey: the prizes of a lottery stay in their order
      <div key={index} className={styles.prize}>
        <span>奖品{index + 1}</span>
        <span className={styles.prizeName}>{prize.name}</span>
        {describe?.(prize)}
        <span>x{prize.count}</span>
      </div>
    ))}
  </section>
)
