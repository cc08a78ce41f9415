import { type MouseEvent, memo } from 'react'
import { isChatType, isLiveType, isVoiceType } from '#common/channel-kinds'
import { pczvsub } from '../../analytics/pczvsub'
import { type SecondChannelInfo, useSecondChannelInfoByID } from '../../channels/sub-channels'
import { Icon } from '../../components/Icon/Icon'
import { IconButton } from '../../components/IconButton/IconButton'
import { useAppDispatch, useAppSelector } from '../../store/app-hooks'
import { formatUnreadCount } from '../../text/counts'
import { shareTypeCodes } from '../invite/share-dots'
import { shareSlice } from '../share'
import styles from './SubChannelItem.module.css'
import { SubChannelTags } from './SubChannelTags'
import { VoicePeopleList } from './VoicePeopleList'

interface SubChannelItemProps {
  id: number
  groupId: number
  firstChannelId: number
  isChosen: boolean
  isMember: boolean
  tabIndex: 0 | -1
  onClick: (event: MouseEvent, id: number, groupId: number) => void
  onDoubleClick: (id: number, groupId: number) => void
}

export const SubChannelItem = memo(function SubChannelItem(props: SubChannelItemProps) {
  const { id, groupId, firstChannelId, isChosen, isMember, tabIndex } = props
  const dispatch = useAppDispatch()
  const room = useSecondChannelInfoByID(id)
  const unread = useAppSelector((state) => state.user.mySubChannelMsgs.entities[id]?.unreadCount)
  if (!room) return null

  const { secondChannelName: name = '', secondChannelType: type, needPassword } = room
  const isVoice = isVoiceType(type)
  const isCounted = isMember && !isChosen && !isVoice && !needPassword
  const invite = () => {
    const _zpindao_type = shareTypeCodes[type ?? 0]
    const ext = { _pinid: firstChannelId, _s_pinid: id, _group_id: groupId, _zpindao_type }
    pczvsub({ action_code: '200500J0100J', ext }).catch(() => {})
    dispatch(
      shareSlice.actions.showShareDialog({
        fid: firstChannelId,
        sid: id,
        groupId,
        ...(type && { channelType: type }),
      }),
    )
  }
  return (
    <div
      className={styles.item}
      data-chosen={isChosen}
      data-role="subchannel"
      data-subchannelid={id}
      data-sid={id}
    >
      <div className={styles.line}>
        <button
          type="button"
          data-main
          tabIndex={tabIndex}
          title={name}
          aria-current={isChosen}
          className={styles.main}
          onClick={(event) => props.onClick(event, id, groupId)}
          onDoubleClick={() => props.onDoubleClick(id, groupId)}
        >
          <SubChannelTypeIcon room={room} />
          <span className={styles.name}>{name}</span>
          {Boolean(needPassword) && <Icon type="lock" size={14} className={styles.lock ?? ''} />}
          {isCounted && Boolean(unread) && (
            <span className={styles.count} data-quiet={!room.notifyStatus}>
              {formatUnreadCount(unread ?? 0)}
            </span>
          )}
        </button>
        {(isChatType(type) || isVoice) && (
          <IconButton
            label="邀请他人"
            tabIndex={tabIndex}
            className={styles.invite ?? ''}
            onClick={invite}
          >
            <Icon type="create-group" size={16} />
          </IconButton>
        )}
      </div>
      {!isChosen && <SubChannelTags id={id} firstChannelId={firstChannelId} />}
      {isVoice && <VoicePeopleList sid={id} />}
    </div>
  )
})

function SubChannelTypeIcon({ room }: { room: SecondChannelInfo }) {
  const { secondChannelType: type, showStatus, onlinePeopleNum = 0 } = room
  if (isLiveType(type)) {
    return showStatus === 1 ? <Lively /> : <Icon type="sub-channel-item-5" size={16} />
  }
  if (isVoiceType(type)) {
    return onlinePeopleNum > 0 ? <Lively /> : <Icon type="sub-channel-item-3" size={16} />
  }
  return <Icon type="sub-channel-item-1" size={16} />
}

/** Somebody is speaking there. The movement needs no script and rests with the window. */
const Lively = () => (
  <span className={styles.lively} aria-hidden>
    <i />
    <i />
    <i />
  </span>
)
