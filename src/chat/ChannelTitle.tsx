import type { MouseEvent } from 'react'
import { isChatType, isListLiveType } from '#common/channel-kinds'
import { CommonServices } from '../channels/common-services'
import { useCheckIsLv1Inside } from '../channels/me/membership'
import { SubChannelListServices } from '../channels/rooms/sub-channel-list-services'
import { useSecondChannelInfoByID } from '../channels/rooms/sub-channels'
import { Icon } from '../components/Icon/Icon'
import { IconButton } from '../components/IconButton/IconButton'
import { getSingleInstance, useService } from '../services/service-look-up'
import { useAppSelector } from '../store/app-hooks'
import styles from './ChatRoom.module.css'
import { pinDots } from './pins/pin-dots'
import { useTopData } from './pins/top-message'
import { TopMessageServices } from './pins/top-message-services'
import { roomDots } from './room-dots'

interface ChannelTitleProps {
  firstChannelId: number
  secondChannelId: number
}

export function ChannelTitle({ firstChannelId, secondChannelId }: ChannelTitleProps) {
  const room = useSecondChannelInfoByID(secondChannelId)
  const type = room?.secondChannelType
  const service = useService(SubChannelListServices)
  const isNotified = Boolean(room?.notifyStatus)

  const common = useService(CommonServices)
  const isListShown = useAppSelector((state) => state.common.memberList.memberListStatus === 1)

  function toggleMembers() {
    roomDots.membersToggled({ firstChannelId, secondChannelId, type, isListShown })
    common.toggleMemberListStatus()
  }
  function toggleNotices() {
    roomDots.noticesSwitched({ firstChannelId, secondChannelId, type, isNotified })
    service.updateSubChannelMessageNotifyState({
      firstChannelId,
      secondChannelIds: [secondChannelId],
      notifyStatus: isNotified ? 0 : 1,
      source: 1,
    })
  }

  const isMember = useCheckIsLv1Inside()
  const { topPanelStatus } = useTopData()
  const togglePins = (event: MouseEvent) => {
    event.stopPropagation()
    getSingleInstance(TopMessageServices).toggleTopPanelStatus()
    pinDots.panelToggled({ firstChannelId, secondChannelId })
  }

  return (
    <header className={styles.title}>
      <Icon type={isChatType(type) ? 'chat-header' : 'subchannel-post'} size={16} />
      <h1>{room?.secondChannelName}</h1>
      {isMember && isChatType(type) && (
        <IconButton label="置顶消息" aria-pressed={topPanelStatus !== 0} onClick={togglePins}>
          <Icon type="top" size={20} />
        </IconButton>
      )}
      <IconButton
        label="成员列表"
        data-hint={isListShown ? '点击收起' : '点击展开'}
        aria-pressed={isListShown}
        onClick={toggleMembers}
      >
        <Icon type="user2" size={20} />
      </IconButton>
      {!isListLiveType(type) && (
        <IconButton
          label={isNotified ? '点击关闭消息通知' : '点击开启消息通知'}
          onClick={toggleNotices}
        >
          <Icon type={isNotified ? 'hint' : 'hint-close'} size={20} />
        </IconButton>
      )}
    </header>
  )
}
