import { Avatar } from '../../components/Avatar/Avatar'
import { Spinner } from '../../components/Spinner/Spinner'
import { memberClicks } from '../../members/member-clicks'
import { UserRightMenuContainer } from '../../members/UserRightMenuContainer'
import { formatDay } from '../../text/times'
import type { MessageDialogRequest } from './message-dialog'
import styles from './ReactionTab.module.css'
import { useReactionUsers } from './useReactionUsers'

const EARLY = 50

interface ReactionUsersProps {
  message: MessageDialogRequest
  declareEmoticonId: number | string
}

export function ReactionUsers({ message, declareEmoticonId }: ReactionUsersProps) {
  const { users, loadNext } = useReactionUsers(message, declareEmoticonId)
  return (
    <div
      className={styles.users}
      onScroll={({ currentTarget: { scrollHeight, scrollTop, clientHeight } }) => {
        if (scrollHeight - scrollTop - clientHeight <= EARLY) loadNext()
      }}
    >
      {!users && (
        <div className={styles.waiting}>
          <Spinner />
        </div>
      )}
      {users?.map(({ hashUid, headUrl, nickname, channelNickname, time }, index) => {
        const name = channelNickname || nickname
        return (
          <div key={hashUid} className={styles.user}>
            <span className={styles.place}>{index + 1}</span>
            <button type="button" data-hint={name} {...memberClicks(hashUid)}>
              <Avatar src={headUrl} size={28} alt="" />
              <span>{name}</span>
            </button>
            <UserRightMenuContainer uHashID={hashUid}>
              <time>{formatDay(Math.ceil(time / 1000))}</time>
            </UserRightMenuContainer>
          </div>
        )
      })}
    </div>
  )
}
