import { useService } from '../../services/service-look-up'
import { useAppDispatch } from '../../store/app-hooks'
import { soundSlice, useSoundSetting } from '../sound'
import { SoundManager } from '../sound-manager'
import { VoiceChannelControlService } from '../voice-channel-control-service'
import { voiceDots } from '../voice-dots'
import { PlaceType } from '../voice-settings'
import { ProgressBar } from './ProgressBar'
import { VolumeControl } from './VolumeControl'

interface LoundnessOutProps {
  place?: PlaceType
  /** Told of each click. */
  onToggle?: (isOn: boolean) => void
}

/** The user's own speaker. */
export function LoundnessOut({ place = PlaceType.中控台, onToggle }: LoundnessOutProps) {
  const dispatch = useAppDispatch()
  const control = useService(VoiceChannelControlService)
  const sounds = useService(SoundManager)
  const { loundnessOutStatus: isOn, outputVolume } = useSoundSetting()

  function toggle() {
    voiceDots.Point_200500J04008_Click_dot(isOn ? '2' : '1')
    control.toggleLoundnessOutStatus(!isOn)
    onToggle?.(!isOn)
  }
  /** Silence keeps the last volume for the next time. */
  function changeVolume(volume: number) {
    if (volume <= 0) {
      control.toggleLoundnessOutStatus(false)
      return
    }
    if (!isOn) control.toggleLoundnessOutStatus(true)
    sounds.palyTestSound(undefined, volume)
    dispatch(soundSlice.actions.setOutputVolume(volume))
  }
  return (
    <VolumeControl
      place={place}
      label={isOn ? '关闭声音' : '打开声音'}
      icon={isOn ? 'sound' : 'sound-mute'}
      state={isOn ? undefined : 'off'}
      onClick={toggle}
      volume={
        <ProgressBar
          label="声音音量"
          defaultValue={isOn ? outputVolume : 0}
          onChangeComplete={changeVolume}
        />
      }
    />
  )
}
