import type { ReactNode } from 'react'
import { useGetMemberInfo } from '../../channels/me/membership'
import { Avatar } from '../../components/Avatar/Avatar'
import { Icon } from '../../components/Icon/Icon'
import { MemberLink } from '../../members/MemberLink'
import { UserRightMenuContainer } from '../../members/UserRightMenuContainer'
import styles from './Lottery.module.css'
import { type LotteryWinner, MAX_SHOW_NUM } from './lottery'

interface WinnerProps {
  winner: LotteryWinner
  /** Whether a click opens his card. A right click opens his menu everywhere. */
  isLink?: boolean
  /** What stands before the prize. */
  children?: ReactNode
}

export function Winner({ winner, isLink = false, children }: WinnerProps) {
  const { hashUid, headUrl, nickname, prizeName } = winner
  const channelNickname = useGetMemberInfo(hashUid)?.channelNickname || winner.channelNickname
  const person = (
    <>
      <Avatar src={headUrl} size={24} alt="" />
      <span>{channelNickname ? `${nickname}(${channelNickname})` : nickname}</span>
    </>
  )
  return (
    <div className={styles.winner}>
      {isLink ? (
        <MemberLink hashUid={hashUid} className={styles.person}>
          {person}
        </MemberLink>
      ) : (
        <UserRightMenuContainer uHashID={hashUid}>
          <span className={styles.person}>{person}</span>
        </UserRightMenuContainer>
      )}
      {children}
      <span className={styles.won}>{prizeName}</span>
    </div>
  )
}

export const WinnersHeading = () => (
  <h3>
    <Icon type="star" size={12} />
    中奖名单
    <Icon type="star" size={12} />
  </h3>
)

interface MoreWinnerProps {
  total: number
  /** Without it the row belongs to what is around it. */
  onClick?: (() => void) | undefined
}

/** Nothing where all winners stand above it. */
export function MoreWinner({ total, onClick }: MoreWinnerProps) {
  if (total <= MAX_SHOW_NUM) return null
  const content = (
    <>
      共{total}名幸运儿获得奖品
      <Icon type="arrow-right" size={14} />
    </>
  )
  if (!onClick) return <span className={styles.more}>{content}</span>
  return (
    <button
      type="button"
      className={styles.more}
      onClick={(event) => {
        event.stopPropagation()
        onClick()
      }}
    >
      {content}
    </button>
  )
}
