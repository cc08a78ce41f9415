import { useEffect } from 'react'
import { JoinApply } from '../../channels/joining/JoinApply'
import { useInView } from '../../components/useInView'
import { LiveRoomCover } from './LiveRoomCover'
import styles from './RoomChannel.module.css'
import { useLiveRooms } from './useLiveRooms'

/** Who is streaming: the content of a room that lists live rooms. */
export function RoomChannel({ secondChannelId }: { secondChannelId: number }) {
  const { rooms, hasMore, isPaged, loadNext } = useLiveRooms(secondChannelId)
  const [marker, isEndInView] = useInView<HTMLDivElement>()
  useEffect(() => {
    if (isEndInView && hasMore) loadNext?.()
  }, [isEndInView, hasMore, loadNext])
  return (
    <>
      <div className={styles.scroller}>
        <ul className={styles.grid}>
          {rooms.map((room) => (
            <LiveRoomCover key={room.rid} room={room} />
          ))}
        </ul>
        <div ref={marker} className={styles.end}>
          {hasMore && isPaged && '数据加载中...'}
        </div>
      </div>
      <JoinApply />
    </>
  )
}
