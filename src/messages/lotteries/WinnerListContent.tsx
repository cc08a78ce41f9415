import { type ReactNode, useEffect } from 'react'
import { CommonServices } from '../../channels/common-services'
import { useCheckIsLv1Visitor } from '../../channels/me/membership'
import { getSingleInstance } from '../../services/service-look-up'
import { CodeHint } from './CodeHint'
import styles from './Lottery.module.css'
import type { LotteryWinner } from './lottery'
import { Winner } from './Winner'

interface WinnerListContentProps {
  /** From the server: everybody is called so from now on. */
  list: readonly LotteryWinner[]
  max?: number
  empty?: ReactNode
}

export function WinnerListContent({ list, max, empty }: WinnerListContentProps) {
  const isVisitor = useCheckIsLv1Visitor()
  useEffect(() => void getSingleInstance(CommonServices).rememberMembers(list), [list])
  if (list.length === 0) return empty ?? <p className={styles.nobody}>暂无人中奖</p>
  return list.slice(0, max).map((winner, index) => (
    // biome-ignore lint/suspicious/noArrayIndexKey: somebody may have won twice
    <Winner key={index} winner={winner} isLink={!isVisitor}>
      {winner.virtualCode && (
        <CodeHint>
          <span>{winner.virtualCode}</span>
        </CodeHint>
      )}
    </Winner>
  ))
}
