import { type MouseEvent, useEffect } from 'react'
import { isVoiceType } from '#common/channel-kinds'
import { ChannelServices } from '../channels/channel-services'
import { commonConfig } from '../channels/common-config'
import { useCurrentVisitChannelID } from '../channels/current-visit'
import { TimHandleServices } from '../channels/notices/tim-handle-services'
import { useSecondChannelInfoByID } from '../channels/sub-channels'
import { UserServices } from '../channels/user-services'
import { getSingleInstance } from '../services/service-look-up'
import { ChatContentServices } from './chat-content-services'
import { ChatRoom } from './ChatRoom'
import styles from './ChatRoom.module.css'

/** The page of the open sub-channel, once it has been entered. */
export function Chat() {
  const { firstChannelId, secondChannelId, isEntered } = useCurrentVisitChannelID()
  const type = useSecondChannelInfoByID(secondChannelId)?.secondChannelType
  useRoomServices(secondChannelId)
  if (!isEntered || isVoiceType(type)) return null
  return (
    <div className={styles.page} onContextMenuCapture={keepMenuAway}>
      <ChatRoom key={secondChannelId} {...{ firstChannelId, secondChannelId }} />
    </div>
  )
}

const keepMenuAway = (event: MouseEvent) => event.preventDefault()

/** What a room needs as long as its page is shown. */
function useRoomServices(secondChannelId: number) {
  useEffect(() => {
    const notices = getSingleInstance(TimHandleServices)
    const leave = getSingleInstance(ChatContentServices).show(secondChannelId, () =>
      notices.clearRegister2(),
    )
    notices.registerTimServices2()
    commonConfig.getCommonConfig()
    getSingleInstance(ChannelServices).getReactionEmotion()
    getSingleInstance(UserServices).getNewNameWhenSidChange()
    return leave
  }, [secondChannelId])
}
