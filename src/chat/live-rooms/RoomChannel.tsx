/*
 * Draws live rooms as a grid of covers and asks for another page when the marker below the grid is
 * seen.
 */
import { JoinApply } from '../../channels/joining/JoinApply'
import { useWhenSeen } from '../../components/useWhenSeen'
import { LiveRoomCover } from './LiveRoomCover'
import styles from './RoomChannel.module.css'
import { useLiveRooms } from './useLiveRooms'

/** Who is streaming: the content of a room that lists live rooms. */
export function RoomChannel({ secondChannelId }: { secondChannelId: number }) {
  const { rooms, hasMore, isPaged, loadNext } = useLiveRooms(secondChannelId)
  // After a failed page `loadNext` is undefined, so the second argument turns falsy and the
  // callback does nothing; the retry inside `useLiveRooms` asks for that page again.
  const marker = useWhenSeen<HTMLDivElement>(() => loadNext?.(), hasMore && loadNext)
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
