import type { Candidate } from './candidate'
import styles from './ModalAddUser.module.css'

const [NICKNAME, CHANNEL_NICKNAME] = [0, 1]

/** How a member is called in the channel, and the name by which a search found him. */
export function MemberName({ nickname, channelNickname, matchedQueries = [] }: Candidate) {
  const isFoundBy = (name: number) => matchedQueries.includes(name)
  const name = isFoundBy(NICKNAME) && !isFoundBy(CHANNEL_NICKNAME) ? nickname : channelNickname
  const hint = `Zerva昵称：${nickname}`
  return (
    <span className={styles.name}>
      <span data-hint={name || nickname}>{name || nickname}</span>
      {channelNickname && isFoundBy(CHANNEL_NICKNAME) && <small data-hint={hint}>{hint}</small>}
    </span>
  )
}
