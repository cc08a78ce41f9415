import { useEffect, useRef } from 'react'
import { isPostType, isVoiceType } from '#common/channel-kinds'
import { ONLINE_STATUS } from '#common/online-status'
import { useGetMemberInfo } from '../channels/me/membership'
import { useSecondChannelInfoByID } from '../channels/rooms/sub-channels'
import { useCurrentVisitChannelID } from '../channels/visit/current-visit'
import { Avatar } from '../components/Avatar/Avatar'
import { Icon } from '../components/Icon/Icon'
import { IconButton } from '../components/IconButton/IconButton'
import { Popup } from '../components/Popup/Popup'
import { Spinner } from '../components/Spinner/Spinner'
import { useInteractEvents } from '../services/dialog-bus/useInteractEvents'
import { useService } from '../services/service-look-up'
import { useLoginStore } from '../signin/my-user-info'
import type { RootState } from '../start/create-store'
import { useAppSelector } from '../store/app-hooks'
import { reverseEscapeChar } from '../text/entities'
import { mentionMember } from './mention-member'
import { RobotCommands } from './RobotCommands'
import { TryHint } from './TryHint'
import styles from './UserCard.module.css'
import { useOnRoomChange } from './useOnRoomChange'
import { UserCardService } from './user-card-service'
import { UserRightMenuService } from './user-right-menu-service'
import { visitMember } from './visit-member'

type Card = NonNullable<RootState['userCard']['cardInfo']>

/** Who somebody is in this channel, beside the name or picture that was clicked. */
export function UserCard() {
  const { visible, loading, posX, posY, cardInfo } = useAppSelector(({ userCard }) => userCard)
  const service = useService(UserCardService)
  const close = () => service.closeUserCard()
  useInteractEvents(({ type }) => type === 'DESTORY_ALL' && close())
  useOnRoomChange(close)
  if (!visible) return null
  return (
    <Popup
      id="user-card-popover"
      role="dialog"
      label="用户卡片"
      at={{ x: posX, y: posY }}
      aria-busy={loading}
      className={styles.card}
      onClose={close}
    >
      {loading && (
        <div className={styles.waiting}>
          <Spinner />
        </div>
      )}
      {cardInfo && <CardContent key={cardInfo.hashId} card={cardInfo} onClose={close} />}
    </Popup>
  )
}

function CardContent({ card, onClose }: { card: Card; onClose: () => void }) {
  const { hashId, nickname, headUrl, onlineStatus, joinDay, robotDesc, userType } = card
  const known = useGetMemberInfo(hashId)
  const channelNickname = card.channelNickname || known?.channelNickname
  const platformName = nickname || 'Zerva用户'
  const groups = card.userIdentityGroupList ?? []
  const commandGroups = card.robotCmdGroupList ?? []
  const isRobot = userType === 1
  return (
    <>
      <header className={styles.top}>
        <button
          type="button"
          aria-label={`${platformName}的主页`}
          className={styles.picture}
          onClick={() => visitMember(card)}
        >
          <Avatar
            src={headUrl}
            size={64}
            isOnline={onlineStatus === ONLINE_STATUS.ON_LIVE}
            alt=""
          />
          <OnlineDot status={onlineStatus} />
          <TryHint status={onlineStatus} />
        </button>
        <CardButtons card={card} onClose={onClose} />
      </header>
      <p className={styles.name} data-hint={platformName}>
        {platformName}
      </p>
      {channelNickname && (
        <p className={styles.channelName} data-hint={`频道昵称：${channelNickname}`}>
          频道昵称：{channelNickname}
        </p>
      )}
      {robotDesc && <p className={styles.note}>{robotDesc}</p>}
      {Boolean(joinDay) && !isRobot && <p className={styles.note}>加入频道{joinDay}天</p>}
      {(groups.length > 0 || commandGroups.length > 0) && (
        <div className={styles.extra}>
          {groups.length > 0 && (
            <ul className={styles.groups}>
              {groups.map(({ identityGroupId, identityGroupName = '', color }) => (
                <li key={identityGroupId}>
                  <i style={{ backgroundColor: color }} />
                  {reverseEscapeChar(identityGroupName)}
                </li>
              ))}
            </ul>
          )}
          <RobotCommands card={card} onClose={onClose} />
        </div>
      )}
    </>
  )
}

function OnlineDot({ status }: { status: number | undefined }) {
  const { ON_LINE, ON_VOICE } = ONLINE_STATUS
  if (status !== ON_LINE && status !== ON_VOICE) return null
  const label = status === ON_LINE ? '在线' : '语音中'
  return <span role="img" aria-label={label} className={styles.dot} data-status={status} />
}

function CardButtons({ card, onClose }: { card: Card; onClose: () => void }) {
  const menu = useService(UserRightMenuService)
  const ownHashId = useLoginStore('timUid')
  const { firstChannelId, secondChannelId } = useAppSelector(({ userCard }) => userCard)
  const { secondChannelId: openRoom, isJoinedVoiceChannel } = useCurrentVisitChannelID()
  const type = useSecondChannelInfoByID(openRoom)?.secondChannelType
  const buttons = useRef<HTMLDivElement>(null)
  useEffect(() => {
    // Whoever is writing goes on: his next space would press the button.
    if (document.activeElement?.matches(':read-write')) return
    buttons.current?.querySelector('button')?.focus({ preventScroll: true })
  }, [])
  if (isVoiceType(type) && !isJoinedVoiceChannel) return null
  const { hashId } = card
  return (
    <div ref={buttons} className={styles.buttons}>
      {hashId !== ownHashId && !isPostType(type) && (
        <IconButton
          label="@他"
          onClick={() => {
            mentionMember({ ...card, hashUid: hashId, firstChannelId, secondChannelId })
            onClose()
          }}
        >
          <Icon type="at" size={18} />
        </IconButton>
      )}
      <IconButton
        label="更多"
        aria-haspopup="menu"
        onClick={(event) => {
          // Every click in the window closes the menu of a member.
          event.stopPropagation()
          const box = event.currentTarget.getBoundingClientRect()
          onClose()
          menu.showMenuByPosition(box, firstChannelId, secondChannelId, hashId)
        }}
      >
        <Icon type="more" size={18} />
      </IconButton>
    </div>
  )
}
