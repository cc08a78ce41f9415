import { type MouseEvent, useState } from 'react'
import { Avatar } from '../../components/Avatar/Avatar'
import { defaultChannelBanner } from '../../components/default-pictures'
import { Icon } from '../../components/Icon/Icon'
import { Image } from '../../components/Image/Image'
import { getSetting } from '../../services/settings'
import { formatOnline } from '../../text/counts'
import { jumpRoom } from '../../text/links'
import styles from './LiveRoomCover.module.css'
import type { LiveRoom } from './useLiveRooms'

const COMPANY = 2

/** A live room. Under the pointer it also shows its streamer. */
export function LiveRoomCover({ room }: { room: LiveRoom }) {
  const { rid, rs16, rn: title = '', c2name: category, nn: streamer = '', ol, av } = room
  const [isHovered, setHovered] = useState(false)
  function open(event: MouseEvent) {
    event.preventDefault()
    // A double click is one wish.
    if (event.detail <= 1) jumpRoom(rid)
  }
  return (
    <li onPointerEnter={() => setHovered(true)} onPointerLeave={() => setHovered(false)}>
      <a href={`${getSetting('MAIN_URL')}/${rid}`} className={styles.cover} onClick={open}>
        <Image src={rs16} defaultSrc={defaultChannelBanner} className={styles.picture} />
        <span className={styles.line}>
          <span className={styles.title} data-hint={title}>
            {title}
          </span>
          <small>{category}</small>
        </span>
        <span className={styles.line}>
          {isHovered && av && (
            <Avatar src={`${getSetting('AVATAR_URL')}/upload/${av}_small.jpg`} size={20} alt="" />
          )}
          <span className={styles.streamer}>{streamer}</span>
          <small>
            <Icon type="fire" size={12} /> {formatOnline(ol)}
          </small>
        </span>
        <Certification {...room.authInfo} />
      </a>
    </li>
  )
}

function Certification({ type = 0, desc }: NonNullable<LiveRoom['authInfo']>) {
  if (type <= 0 || !desc) {
    return <span className={styles.certification}>主播还没有获得任何评价哦~</span>
  }
  return (
    <span className={styles.certification} data-certified>
      <Icon type={type === COMPANY ? 'group-user' : 'star'} size={14} /> {desc}
    </span>
  )
}
