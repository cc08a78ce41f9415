import { ChannelErrorType } from '#common/channel-kinds'
import { JoinApply } from '../channels/JoinApply'
import { useAppSelector } from '../store/app-hooks'
import { EmptyPlaceholder } from './EmptyPlaceholder'
import { ChannelTitleSketleton } from './RoomSkeleton'
import styles from './RoomSkeleton.module.css'

/** The open sub-channel. */
export function Home() {
  const error = useAppSelector(({ common }) => common.channel.detailChannelError)
  if (error === ChannelErrorType.inExistence) return <EmptyPlaceholder tips="频道不存在" />
  return (
    <div className={styles.room}>
      <ChannelTitleSketleton />
      <div className={styles.content} />
      <JoinApply />
    </div>
  )
}
