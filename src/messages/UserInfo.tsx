import { useGetMemberShowInfo } from '../channels/me/membership'
import { Avatar } from '../components/Avatar/Avatar'
import { MemberLink } from '../members/MemberLink'
import { useLoginStore } from '../signin/my-user-info'
import { formatDay } from '../text/times'
import type { ChatListMessage } from './chat-list-message'
import { readCustomData } from './custom-data'
import { IdentityGroup } from './IdentityGroup'
import styles from './MessageRow.module.css'
import { useSenderName } from './sender-name'

interface UserInfoProps {
  message: ChatListMessage
  onClick?: (() => void) | undefined
}

/** Who wrote it, and when. */
export function UserInfo({ message, onClick }: UserInfoProps) {
  const { showAvatar } = useGetMemberShowInfo(message.from)
  const name = useSenderName(message)
  const isOwn = useLoginStore('timUid') === message.from
  const ownTags = useLoginStore('userSubChannelInfo').showTagList
  const tags = isOwn ? ownTags : readCustomData(message).showTagList
  // Where a click has another meaning, the name has none of its own.
  const hashUid = onClick ? undefined : message.from
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: a button of the row does the same
    // biome-ignore lint/a11y/useKeyWithClickEvents: a button of the row does the same
    <div className={styles.header} data-user-info onClick={onClick}>
      <MemberLink hashUid={hashUid} tabIndex={-1} className={styles.avatar}>
        <Avatar src={showAvatar || message.avatar} alt="" />
      </MemberLink>
      <MemberLink hashUid={hashUid} className={styles.name}>
        {name}
      </MemberLink>
      <IdentityGroup showTagList={Array.isArray(tags) ? tags : []} />
      <time className={styles.time}>{formatDay(message.time)}</time>
    </div>
  )
}
