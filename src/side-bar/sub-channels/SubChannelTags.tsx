import { isEqual, pick } from 'es-toolkit'
import { useEffect } from 'react'
import { shallowEqual } from 'react-redux'
import { selectFirstChannelIdentityEntities } from '../../channels/identity-groups/channel-identities'
import { lotterySeqIsShowed } from '../../channels/rooms/shown-lotteries'
import { selectSubChannelInfoById } from '../../channels/rooms/sub-channels'
import type { RootState } from '../../start/create-store'
import { useAppSelector } from '../../store/app-hooks'
import { descaledChar } from '../../text/entities'
import { type Mention, mentionedGroup, toTags } from './room-tags'
import styles from './SubChannelTags.module.css'
import { reportShownGift } from './shown-gifts'

const selectRoom = (state: RootState, id: number) =>
  pick(selectSubChannelInfoById(state, id) ?? { secondChannelId: id }, [
    'secondChannelType',
    'todoFlag',
    'hasSignGift',
    'abKey',
    'lotteryStatus',
    'latestLotterySeqId',
    'inside',
    'needPassword',
  ])

function useMention(id: number) {
  const mention = useAppSelector(
    ({ user }) =>
      user.mySubChannelMsgs.entities[id]?.groupAtInfoList?.at(-1) as Mention | undefined,
    isEqual,
  )
  const groupId = mentionedGroup(mention)
  const groupName = useAppSelector((state) => {
    const name = groupId && selectFirstChannelIdentityEntities(state)[groupId]?.identityGroupName
    return typeof name === 'string' ? descaledChar(name) : undefined
  })
  const areGroupsLoading = useAppSelector(
    ({ channel }) => groupId !== undefined && channel.firstChannelIdentities.loading,
  )
  return { mention, groupName, areGroupsLoading }
}

interface SubChannelTagsProps {
  id: number
  firstChannelId: number
  /** The open room says all of it inside. */
  isOpen: boolean
}

export function SubChannelTags({ id, firstChannelId, isOpen }: SubChannelTagsProps) {
  const room = useAppSelector((state) => selectRoom(state, id), shallowEqual)
  const mention = useMention(id)
  const { hasSignGift, abKey, lotteryStatus, latestLotterySeqId } = room
  // biome-ignore lint/correctness/useExhaustiveDependencies: shown anew when the room opens or closes
  useEffect(() => {
    if (hasSignGift) reportShownGift(firstChannelId, id, abKey)
  }, [hasSignGift, abKey, firstChannelId, id, isOpen])
  if (isOpen) return null
  const wasLotteryShown = Boolean(lotteryStatus && lotterySeqIsShowed(id, latestLotterySeqId))
  const tags = toTags({ room, ...mention, wasLotteryShown })
  if (tags.length === 0) return null
  return (
    <span className={styles.tags}>
      {tags.map((tag) => (
        <span key={tag}>{tag}</span>
      ))}
    </span>
  )
}
