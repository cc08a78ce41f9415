import { useEffect, useEffectEvent } from 'react'
import { TYPES } from '#common/im/types'
import { ForeignPicture } from '../../components/ForeignPicture/ForeignPicture'
import { Icon } from '../../components/Icon/Icon'
import { IconButton } from '../../components/IconButton/IconButton'
import type { ChatListMessage } from '../../messages/chat-list-message'
import { describePinned } from '../../messages/message-kinds'
import { messageListPort } from '../../messages/message-list-port'
import { useSenderName } from '../../messages/sender-name'
import { TextLine } from '../../messages/text/TextLine'
import { useService } from '../../services/service-look-up'
import styles from './Pins.module.css'
import { pinDots } from './pin-dots'
import { thumbnailOf } from './pinned-message'
import { useTopData } from './top-message'
import { type Room, TopMessageServices } from './top-message-services'

/** The pinned message in one line, until the user closes it. */
export function CollapsePanel(room: Room) {
  const { currentTopMsgData: message, closedBars } = useTopData()
  if (!message || closedBars[room.secondChannelId] === message.sequence) return null
  return <Bar key={message.ID} room={room} message={message} />
}

function Bar({ room, message }: { room: Room; message: ChatListMessage }) {
  const service = useService(TopMessageServices)
  const sender = useSenderName(message)
  const tellShown = useEffectEvent(() => pinDots.barShown(room, message))
  useEffect(() => tellShown(), [])
  const thumbnail = thumbnailOf(message)

  const jump = () => {
    messageListPort.jumpTo(message.sequence)
    pinDots.barClicked(room, message)
  }
  const close = () => {
    service.closeBar(room.secondChannelId)
    pinDots.barClosed(room, message)
  }
  return (
    <div className={styles.bar} data-pinned>
      <button type="button" className={styles.pinned} onClick={jump}>
        <span className={styles.badge}>置顶</span>
        <span className={styles.summary}>
          {sender}: <TextLine text={describePinned(message)} />
        </span>
        {thumbnail && (
          <span className={styles.thumbnail}>
            <ForeignPicture src={thumbnail} alt="" draggable={false} />
            {message.type === TYPES.MSG_VIDEO && <Icon type="video-play" size={18} />}
          </span>
        )}
      </button>
      <IconButton label="关闭" onClick={close}>
        <Icon type="icon_top_delete" size={20} />
      </IconButton>
    </div>
  )
}
