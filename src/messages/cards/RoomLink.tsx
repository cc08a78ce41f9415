import { useEffect, useState } from 'react'
import { getRoomInfo } from '../../channels/rooms/live-room-info'
import { Avatar } from '../../components/Avatar/Avatar'
import { defaultChannelBanner } from '../../components/default-pictures'
import { Image } from '../../components/Image/Image'
import { Levels } from '../../components/Levels/Levels'
import { descaledChar } from '../../text/entities'
import { jumpRoom } from '../../text/links'
import { Brand } from './Brand'
import styles from './Cards.module.css'
import type { CardProps } from './LinkCards'

const LIVE = 1

/** A live room. Whether it streams now is asked where the card may be old. */
export function RoomLink({ details }: CardProps) {
  const { rid, isReal, showStatus, roomSrc, bigAvatar, nickName, roomName } = details
  const [status, setStatus] = useState<unknown>()
  useEffect(() => {
    if (isReal || !rid) return
    let isWanted = true
    getRoomInfo(rid).then((room) => {
      if (isWanted) setStatus(room?.showStatus)
    })
    return () => {
      isWanted = false
    }
  }, [isReal, rid])

  const isLive = Number(isReal ? showStatus : status) === LIVE
  return (
    <button type="button" className={styles.tall} onClick={() => jumpRoom(rid)}>
      <span className={styles.cover}>
        <Image src={roomSrc} defaultSrc={defaultChannelBanner} />
        {isLive && (
          <span className={styles.live}>
            <span className={styles.levels}>
              <Levels />
            </span>
            直播中
          </span>
        )}
      </span>
      <span className={styles.streamer}>
        <Avatar src={bigAvatar} size={36} alt="" />
        <span>
          <b>{nickName}的直播间</b>
          <span className={styles.line}>{descaledChar(String(roomName ?? ''))}</span>
        </span>
      </span>
      <Brand />
    </button>
  )
}
