import { pick } from 'es-toolkit'
import { memo } from 'react'
import { shallowEqual } from 'react-redux'
import { isChatType, isLiveType, isVoiceType } from '#common/channel-kinds'
import { dot } from '../../analytics/dots'
import { showRoomSettings } from '../../channels/rooms/room-dialogs'
import { roomIcon } from '../../channels/rooms/room-icon'
import { selectSubChannelInfoById } from '../../channels/rooms/sub-channels'
import { Badge } from '../../components/Badge/Badge'
import { ErrorBoundary } from '../../components/ErrorBoundary'
import { Icon } from '../../components/Icon/Icon'
import { IconButton } from '../../components/IconButton/IconButton'
import { Levels } from '../../components/Levels/Levels'
import type { RootState } from '../../start/create-store'
import { useAppDispatch, useAppSelector } from '../../store/app-hooks'
import { formatUnreadCount } from '../../text/counts'
import { shareTypeCodes } from '../invite/share-dots'
import { shareSlice } from '../share'
import type { RoomClicks } from './room-clicks'
import styles from './SubChannelItem.module.css'
import { SubChannelTags } from './SubChannelTags'
import { VoicePeopleList } from './VoicePeopleList'

interface SubChannelItemProps {
  id: number
  groupId: number
  firstChannelId: number
  /** Shows what waits inside itself. Until then nothing of the list moves, or a second click would miss. */
  isOpen: boolean
  isChosen: boolean
  isMember: boolean
  tabIndex: 0 | -1
  clicks: RoomClicks
}

/** Only what is shown: the records around it are replaced all the time. */
function selectShown(state: RootState, id: number) {
  const room = selectSubChannelInfoById(state, id)
  return {
    ...(room &&
      pick(room, ['secondChannelType', 'needPassword', 'notifyStatus', 'showStatus', 'manage'])),
    name: room?.secondChannelName ?? '',
    isTalking: Boolean(room?.onlinePeopleNum),
    unread: state.user.mySubChannelMsgs.entities[id]?.unreadCount ?? 0,
  }
}

export const SubChannelItem = memo(function SubChannelItem(props: SubChannelItemProps) {
  const { id, groupId, firstChannelId, isOpen, isChosen, isMember, tabIndex, clicks } = props
  const dispatch = useAppDispatch()
  const room = useAppSelector((state) => selectShown(state, id), shallowEqual)
  const { name, unread, secondChannelType: type, needPassword } = room
  const isVoice = isVoiceType(type)
  const isCounted = isMember && !isOpen && !isVoice && !needPassword && unread > 0

  function invite() {
    const _zpindao_type = shareTypeCodes[type ?? 0]
    const ext = { _pinid: firstChannelId, _s_pinid: id, _group_id: groupId, _zpindao_type }
    dot.click('200500J0100J', ext)
    const place = { fid: firstChannelId, sid: id, groupId }
    dispatch(shareSlice.actions.showShareDialog({ ...place, ...(type && { channelType: type }) }))
  }
  return (
    <div className={styles.item} data-role="subchannel" data-subchannelid={id} data-sid={id}>
      <button
        type="button"
        data-main
        tabIndex={tabIndex}
        data-hint={isVoice && !isOpen ? '双击进入语音聊天' : name}
        data-unread={isCounted && Boolean(room.notifyStatus)}
        aria-current={isChosen}
        className={styles.main}
        onClick={(event) => clicks.click(event, id, groupId)}
        onDoubleClick={() => clicks.doubleClick(id, groupId)}
      >
        <span className={styles.line}>
          <SubChannelTypeIcon {...room} />
          <span className={styles.name}>{name}</span>
          <span className={styles.marks}>
            {Boolean(needPassword) && <Icon type="lock" size={14} />}
            {isCounted && <Badge isQuiet={!room.notifyStatus}>{formatUnreadCount(unread)}</Badge>}
          </span>
        </span>
        <ErrorBoundary fallback={null}>
          <SubChannelTags id={id} firstChannelId={firstChannelId} isOpen={isOpen} />
        </ErrorBoundary>
      </button>
      <span className={styles.actions}>
        {(isChatType(type) || isVoice) && (
          <IconButton
            label="邀请他人"
            tabIndex={tabIndex}
            className={styles.action ?? ''}
            onClick={invite}
          >
            <Icon type="create-group" size={16} />
          </IconButton>
        )}
        {Boolean(room.manage) && (
          <IconButton
            label="子频道设置"
            tabIndex={tabIndex}
            className={styles.action ?? ''}
            onClick={() => showRoomSettings(id)}
          >
            <Icon type="base-setting" size={16} />
          </IconButton>
        )}
      </span>
      {isVoice && (
        <ErrorBoundary fallback={null}>
          <VoicePeopleList sid={id} />
        </ErrorBoundary>
      )}
    </div>
  )
})

interface TypeIconProps {
  secondChannelType?: number | undefined
  showStatus?: number | undefined
  isTalking: boolean
}

function SubChannelTypeIcon({ secondChannelType: type, showStatus, isTalking }: TypeIconProps) {
  const isLively = isLiveType(type) ? showStatus === 1 : isVoiceType(type) && isTalking
  return isLively ? <Lively /> : <Icon type={roomIcon(type)} size={16} />
}

const Lively = () => (
  <span className={styles.lively}>
    <Levels />
  </span>
)
