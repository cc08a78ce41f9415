import { useService } from '../../services/service-look-up'
import { useLoginStore } from '../../signin/my-user-info'
import { useAppDispatch } from '../../store/app-hooks'
import { soundSlice, useSoundSetting } from '../sound'
import { useIsSpeaking } from '../speaking-users'
import { VoiceChannelControlService } from '../voice-channel-control-service'
import { useVoiceChannelControl } from '../voice-connection'
import { voiceDots } from '../voice-dots'
import { PlaceType, SpeakStatus, VoiceMode } from '../voice-settings'
import { ProgressBar } from './ProgressBar'
import { VolumeControl } from './VolumeControl'

const LOUDEST = 300

/** Why the microphone can't be opened, as the user reads it on the control. */
function useObstacle(): string | undefined {
  const { canOnWheat, isAllMute, voiceMode } = useVoiceChannelControl()
  const speakStatus = useSoundSetting('speakStatus')
  if (voiceMode === VoiceMode.team && !canOnWheat) return '申请上麦后可说话'
  switch (speakStatus) {
    case SpeakStatus.没有设备:
      return '无麦克风权限或无麦克风接入'
    case SpeakStatus.没有说话权:
      return '已被禁言，无法说话'
    case SpeakStatus.被禁言:
      return isAllMute ? '全员闭麦中' : '被管理员闭麦中'
    default:
      return undefined
  }
}

/** The user's own microphone. */
export function LoundnessIn({ place = PlaceType.中控台 }: { place?: PlaceType }) {
  const dispatch = useAppDispatch()
  const control = useService(VoiceChannelControlService)
  const { loundnessInStatus, speakStatus, inputVolume } = useSoundSetting()
  const isHeard = useIsSpeaking(useLoginStore('uid'))
  const obstacle = useObstacle()
  const isOpen = loundnessInStatus && speakStatus !== SpeakStatus.闭麦
  const isSpeaking = isOpen && isHeard && speakStatus === SpeakStatus.说话中

  function toggle() {
    voiceDots.Point_200500J04007_Click_dot(obstacle ? `3#${obstacle}` : isOpen ? '2' : '1')
    control.toggleLoundnessInStatus(Boolean(obstacle) || !isOpen)
  }
  function changeVolume(volume: number) {
    if (volume <= 0) control.toggleLoundnessInStatus(false)
    else if (!loundnessInStatus) control.toggleLoundnessInStatus(true)
    dispatch(soundSlice.actions.setInputVolume(volume))
  }
  return (
    <VolumeControl
      place={place}
      label={obstacle ?? (isOpen ? '关闭麦克风' : '打开麦克风')}
      icon={obstacle ? 'mic-forbidden' : isOpen ? 'mic' : 'mic-mute'}
      state={obstacle ? 'forbidden' : isSpeaking ? 'speaking' : isOpen ? undefined : 'off'}
      onClick={toggle}
      volume={
        SILENCED.includes(speakStatus) ? undefined : (
          <ProgressBar
            label="麦克风音量"
            max={LOUDEST}
            defaultValue={isOpen ? inputVolume : 0}
            onChangeComplete={changeVolume}
          />
        )
      }
    />
  )
}

const SILENCED: SpeakStatus[] = [SpeakStatus.被禁言, SpeakStatus.没有说话权, SpeakStatus.没有设备]
