import { type MouseEvent, type ReactNode, useEffect, useState } from 'react'
import { isVoiceType } from '#common/channel-kinds'
import { ChannelServices } from '../channels/channel-services'
import { CommonConfig } from '../channels/common-config'
import { TimHandleServices } from '../channels/notices/tim-handle-services'
import { useSecondChannelInfoByID } from '../channels/rooms/sub-channels'
import { UserServices } from '../channels/user-services'
import { useCurrentVisitChannelID } from '../channels/visit/current-visit'
import { getSingleInstance } from '../services/service-look-up'
import { ChatRoom } from './ChatRoom'
import styles from './ChatRoom.module.css'
import { ChatContentServices } from './chat-content-services'

interface ChatProps {
  /** Stands there until the sub-channel has been entered. */
  skeleton: ReactNode
  voiceRoom: ReactNode
}

/** The page of the open sub-channel. */
export function Chat({ skeleton, voiceRoom }: ChatProps) {
  const { firstChannelId, secondChannelId, isEntered } = useCurrentVisitChannelID()
  useRoomServices(secondChannelId, isEntered)
  if (!isEntered) return skeleton
  return (
    <div className={styles.page} onContextMenuCapture={keepMenuAway}>
      <Room key={secondChannelId} {...{ firstChannelId, secondChannelId, voiceRoom }} />
    </div>
  )
}

interface RoomProps extends Pick<ChatProps, 'voiceRoom'> {
  firstChannelId: number
  secondChannelId: number
}

/** A room that has just been deleted stays what it was until its user has been led out of it. */
function Room({ voiceRoom, ...ids }: RoomProps) {
  const type = useSecondChannelInfoByID(ids.secondChannelId)?.secondChannelType
  const [isVoice, setIsVoice] = useState(isVoiceType(type))
  if (type !== undefined && isVoice !== isVoiceType(type)) setIsVoice(!isVoice)
  return isVoice ? voiceRoom : <ChatRoom {...ids} />
}

const keepMenuAway = (event: MouseEvent) => event.preventDefault()

/**
 * What a room needs as long as its page is shown: the step of its route has begun it (`openRoom` in
 * `steps.ts`). The last room's page still stands while the next one is being entered, and asks for
 * nothing there.
 */
function useRoomServices(secondChannelId: number, isEntered: boolean) {
  useEffect(() => {
    if (!isEntered) return
    const notices = getSingleInstance(TimHandleServices)
    const leave = getSingleInstance(ChatContentServices).show(secondChannelId, () =>
      notices.clearRegister2(),
    )
    notices.registerTimServices2()
    getSingleInstance(CommonConfig).getCommonConfig()
    getSingleInstance(ChannelServices).getReactionEmotion()
    getSingleInstance(UserServices).getNewNameWhenSidChange()
    return leave
  }, [secondChannelId, isEntered])
}
