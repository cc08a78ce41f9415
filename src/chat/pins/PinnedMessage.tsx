import { useEffect, useEffectEvent, useState } from 'react'
import { Icon } from '../../components/Icon/Icon'
import { IconButton } from '../../components/IconButton/IconButton'
import type { ChatListMessage } from '../../messages/chat-list-message'
import { MessageContainer } from '../../messages/MessageContainer'
import { messageListPort } from '../../messages/message-list-port'
import { MessageOrigin } from '../../messages/message-origin'
import { useService } from '../../services/service-look-up'
import { useAppSelector } from '../../store/app-hooks'
import styles from './Pins.module.css'
import { pinDots } from './pin-dots'
import { type Room, TopMessageServices } from './top-message-services'

interface PinnedMessageProps {
  room: Room
  message: ChatListMessage
  isLv2Visitor: boolean
  /** It was pinned before another one was. */
  isHistoryTop?: boolean
}

/** A message in the panel, with what can be done there. */
export function PinnedMessage({ room, message, isLv2Visitor, isHistoryTop }: PinnedMessageProps) {
  const [isPointedAt, setPointedAt] = useState(false)
  return (
    <div
      className={styles.entry}
      onPointerEnter={() => setPointedAt(true)}
      onPointerLeave={() => setPointedAt(false)}
    >
      <MessageContainer
        {...room}
        message={message}
        origin={MessageOrigin.TopPanel}
        isLv2Visitor={isLv2Visitor}
      />
      {isPointedAt && (
        <TopOperationPanel room={room} message={message} isHistoryTop={isHistoryTop === true} />
      )}
    </div>
  )
}

interface TopOperationPanelProps {
  room: Room
  message: ChatListMessage
  isHistoryTop: boolean
}

function TopOperationPanel({ room, message, isHistoryTop }: TopOperationPanelProps) {
  const service = useService(TopMessageServices)
  const mayPin = useAppSelector(
    ({ permissionReducer }) => permissionReducer.lv2ChannelPermissionData.messageTop,
  )
  const tellShown = useEffectEvent(() => pinDots.actionsShown(room, message))
  useEffect(() => tellShown(), [])

  const openOriginal = () => {
    messageListPort.jumpTo(message.sequence)
    pinDots.originalOpened(room, message)
    pinDots.panelClicked(room, message, '1')
  }
  const remove = () => {
    const pin = { ...room, msgSeq: message.sequence }
    pinDots.panelClicked(room, message, isHistoryTop ? '2' : '3')
    if (isHistoryTop) service.removeTopMsgLog(pin)
    else service.cancelTop(pin, true)
  }
  return (
    <div className={styles.actions} role="toolbar" aria-label="置顶操作">
      <IconButton label="定位到原文" onClick={openOriginal}>
        <Icon type="icon_top_focus" size={16} />
      </IconButton>
      {mayPin && (
        <IconButton label={isHistoryTop ? '移除历史置顶' : '取消置顶'} onClick={remove}>
          <Icon type="icon_top_delete" size={16} />
        </IconButton>
      )}
    </div>
  )
}
