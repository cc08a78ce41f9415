import { useEffect } from 'react'
import { shallowEqual } from 'react-redux'
import { selectFirstChannelIdentityEntities } from '../../channels/identities'
import { lotterySeqIsShowed } from '../../channels/shown-lotteries'
import { selectSubChannelInfoById } from '../../channels/sub-channels'
import type { RootState } from '../../start/create-store'
import { useAppSelector } from '../../store/app-hooks'
import { descaledChar } from '../../text/entities'
import { reportSignTipShow } from '../side-bar-dots'
import { type Mention, toTags } from './room-tags'
import styles from './SubChannelTags.module.css'

function selectTags(state: RootState, id: number): string[] {
  const room = selectSubChannelInfoById(state, id)
  if (!room) return []
  const groups = selectFirstChannelIdentityEntities(state)
  return toTags({
    room,
    mentions: state.user.mySubChannelMsgs.entities[id]?.groupAtInfoList as Mention[] | undefined,
    groupName: (groupId) => {
      const name = groups[groupId]?.identityGroupName
      return typeof name === 'string' ? descaledChar(name) : undefined
    },
    areGroupsLoading: state.channel.firstChannelIdentities.loading,
    wasLotteryShown: Boolean(room.lotteryStatus && lotterySeqIsShowed(id, room.latestLotterySeqId)),
  })
}

export function SubChannelTags({ id, firstChannelId }: { id: number; firstChannelId: number }) {
  const tags = useAppSelector((state) => selectTags(state, id), shallowEqual)
  const gift = useAppSelector((state) => {
    const room = selectSubChannelInfoById(state, id)
    return room?.hasSignGift ? String(room.abKey ?? '') : undefined
  })
  useEffect(() => {
    if (gift !== undefined) reportSignTipShow(firstChannelId, id, gift, 3)
  }, [gift, firstChannelId, id])
  if (tags.length === 0) return null
  return (
    <div className={styles.tags}>
      {tags.map((tag) => (
        <span key={tag}>{tag}</span>
      ))}
    </div>
  )
}
