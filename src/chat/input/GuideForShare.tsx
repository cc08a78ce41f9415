import { useEffect, useRef } from 'react'
import { multiUserSlice } from '../../channels/me/multi-user'
import { useMyUserData } from '../../channels/me/my-user-data'
import { selectSubChannelInfoById } from '../../channels/rooms/sub-channels'
import { loadShareLink } from '../../channels/share-link'
import { Button } from '../../components/Button/Button'
import { notify } from '../../components/ToastHost/notify'
import { selectLoginUserId } from '../../signin/my-user-info'
import { useAppDispatch } from '../../store/app-hooks'
import { getStore } from '../../store/app-store'
import styles from './GuideForShare.module.css'
import type { Room } from './send-message'

const READING_TIME = 3500

/** Asks the founder of a new channel to invite others, as long as he hasn't seen it. */
export function GuideForShare(room: Room) {
  const { firstChannelId, secondChannelId } = room
  const step = useMyUserData()?.guideForNewChannel?.[firstChannelId]?.step2
  const isWanted =
    step?.finished === false &&
    step.needVisible &&
    Number(step.defaultSecondChannelId) === secondChannelId
  return isWanted ? <Guide {...room} /> : null
}

function Guide({ firstChannelId, secondChannelId }: Room) {
  const dispatch = useAppDispatch()
  const invitation = useRef<Promise<string>>(undefined)
  const finish = () => {
    const uid = selectLoginUserId(getStore().getState())
    const progress = { uid, firstChannelId, stepField: 'step2', result: true } as const
    dispatch(multiUserSlice.actions.updateGuideForNewChannel(progress))
  }
  const finishLater = useRef(finish)
  useEffect(() => {
    const room = selectSubChannelInfoById(getStore().getState(), secondChannelId)
    const channelType = room?.secondChannelType ?? 0
    const link = loadShareLink({ fid: firstChannelId, sid: secondChannelId, channelType })
    // Only whoever asks for it hears of that.
    link.catch(() => {})
    invitation.current = link
    const timer = setTimeout(() => finishLater.current(), READING_TIME)
    return () => clearTimeout(timer)
  }, [firstChannelId, secondChannelId])

  const invite = async () => {
    const link = await invitation.current?.catch((error: Error) => {
      notify('info', error.message)
    })
    if (!link) return
    await api.clipboard.copyText(link)
    notify('info', '已复制链接')
    finish()
  }
  return (
    <aside className={styles.guide}>
      <p>新频道需要新人气，快邀请小伙伴加入吧！</p>
      <Button onClick={invite}>邀请</Button>
    </aside>
  )
}
