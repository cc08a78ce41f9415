import { memo } from 'react'
import Highlighter from 'react-highlight-words'
import { ONLINE_STATUS } from '#common/online-status'
import { RoleTag } from '../channels/identity-groups/RoleTag'
import { useGetMemberInfo } from '../channels/me/membership'
import { Avatar } from '../components/Avatar/Avatar'
import { defaultChannelAvatar } from '../components/default-pictures'
import { useService } from '../services/service-look-up'
import type { RootState } from '../start/create-store'
import { useAppSelector } from '../store/app-hooks'
import { reverseEscapeChar } from '../text/entities'
import styles from './MemberListItem.module.css'
import type { ListedMember } from './member-list'
import { MemberListServices } from './member-list-services'
import { UserCardService } from './user-card-service'
import { UserRightMenuService } from './user-right-menu-service'

const { ON_LIVE } = ONLINE_STATUS
const CHANNEL_NAME = 1

interface MemberListItemProps {
  firstChannelId: number
  secondChannelId: number
  rowKey: string
  member: ListedMember
  section: RootState['memberListStore']['groupList'][number]
  tabIndex: 0 | -1
  /** Nobody looks at it yet: each of thousands of pictures would be loaded and held. */
  isPassing: boolean
  searchWord: string
}

export const MemberListItem = memo(function MemberListItem(props: MemberListItemProps) {
  const { firstChannelId, secondChannelId, rowKey, member, section } = props
  const { tabIndex, isPassing, searchWord } = props
  const { hashUid, onlineStatus = 0 } = member
  const card = useService(UserCardService)
  const menu = useService(UserRightMenuService)
  const list = useService(MemberListServices)
  const isActive = useAppSelector(({ memberListStore }) => memberListStore.activeKey === rowKey)
  const known = useGetMemberInfo(hashUid)
  const nick = known?.nick ?? member.nickname ?? ''
  const channelNickname = known?.channelNickname ?? member.channelNickname ?? ''
  const isFoundByChannelName =
    searchWord && channelNickname && member.matchedQueries?.includes(CHANNEL_NAME)
  const names = isFoundByChannelName
    ? [channelNickname, `Zerva昵称：${nick}`]
    : [channelNickname || nick]
  const words = member.highlightWords ?? [searchWord]
  const tag = !searchWord && section.isShowTagName ? reverseEscapeChar(section.tagName) : ''
  return (
    <button
      type="button"
      data-main
      data-online={onlineStatus}
      tabIndex={tabIndex}
      className={styles.row}
      data-active={isActive}
      onClick={({ currentTarget }) =>
        card.openUserCard(
          currentTarget.getBoundingClientRect(),
          hashUid,
          firstChannelId,
          secondChannelId,
        )
      }
      onContextMenu={(event) => {
        event.preventDefault()
        event.stopPropagation()
        menu.showMenu(event.currentTarget, firstChannelId, secondChannelId, hashUid)
        list.update({ activeKey: rowKey })
      }}
    >
      <Avatar
        src={isPassing ? undefined : known?.avatar || member.headUrl}
        hidden={isPassing}
        defaultSrc={defaultChannelAvatar}
        isOnline={onlineStatus === ON_LIVE}
        alt=""
      />
      <span className={styles.names}>
        {names.map((name) => (
          <span key={name} className={styles.name} data-hint={name}>
            {searchWord ? (
              <Highlighter autoEscape searchWords={words} textToHighlight={name} />
            ) : (
              name
            )}
          </span>
        ))}
      </span>
      {tag && section.color && (
        <RoleTag color={section.color} className={styles.tag}>
          {tag}
        </RoleTag>
      )}
    </button>
  )
})
