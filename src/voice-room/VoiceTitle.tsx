import { CommonServices } from '../channels/common-services'
import { useCurrentVisitChannelID } from '../channels/entering/current-visit'
import { useSecondChannelInfoByID } from '../channels/rooms/sub-channels'
import { roomDots } from '../chat/room-dots'
import { Icon } from '../components/Icon/Icon'
import { useService } from '../services/service-look-up'
import { useAppSelector } from '../store/app-hooks'
import { VoiceModeList, VoiceModeTipsList } from '../voice/voice-settings'
import styles from './voice-room.module.css'

/** Which room it is, how one speaks there and how many are in it. */
export function VoiceTitle() {
  const { firstChannelId, secondChannelId } = useCurrentVisitChannelID()
  const room = useSecondChannelInfoByID(secondChannelId)
  const mode = useAppSelector(({ voiceCornerMenuStore }) => voiceCornerMenuStore.voiceMode)
  const isListShown = useAppSelector(({ common }) => common.memberList.memberListStatus === 1)
  const common = useService(CommonServices)
  function toggleMembers() {
    const type = room?.secondChannelType
    roomDots.membersToggled({ firstChannelId, secondChannelId, type, isListShown })
    common.toggleMemberListStatus()
  }
  return (
    <header className={styles.title}>
      <Icon type="mic" size={20} />
      <h1>{room?.secondChannelName}</h1>
      <span data-hint={VoiceModeTipsList[mode]} data-hint-placement="left">
        {VoiceModeList[mode]}
      </span>
      <button
        type="button"
        aria-label="成员列表"
        aria-pressed={isListShown}
        className={styles.count}
        onClick={toggleMembers}
      >
        <Icon type="user2" size={18} />
        {room?.onlinePeopleNum ?? 0}/{room?.maxPeopleNum ?? 0}
      </button>
    </header>
  )
}
