import { useMemo } from 'react'
import { useLoginStore } from '../signin/my-user-info'
import { useAppSelector } from '../store/app-hooks'
import styles from './stage.module.css'
import { orderStage } from './stage-order'
import { VoiceItem } from './VoiceItem'

/** Who is on the stage of the room that is shown. */
export function VoiceContent() {
  const userList = useAppSelector(({ voiceContentStore }) => voiceContentStore.userList)
  const userInfo = useAppSelector(({ voiceContentStore }) => voiceContentStore.userInfo)
  const me = Number(useLoginStore('uid'))
  const uids = useMemo(
    () => orderStage(userList.map(Number), userInfo, me),
    [userList, userInfo, me],
  )
  if (uids.length === 0) return null
  return (
    <ul className={styles.cards} data-few={uids.length <= 2} aria-label="语音成员">
      {uids.map((uid) => (
        <VoiceItem key={uid} member={userInfo[uid]} isSelf={uid === me} />
      ))}
    </ul>
  )
}
