import { isAnyOf } from '@reduxjs/toolkit'
import { debounce } from 'es-toolkit'
import { notify } from '../components/ToastHost/notify'
import { getSingleInstance } from '../services/service-look-up'
import { startAppListening } from '../store/app-store'
import { soundSlice } from './sound'
import { SoundManager } from './sound-manager'
import { SoundType } from './sounds'
import { selectVoiceChannelControl, voiceChannelControlPanelSlice } from './voice-connection'
import { voiceDots } from './voice-dots'
import { INPUT_TYPE, ToggleMicStatusReason, VoiceMode } from './voice-settings'

const {
  muteVoiceByLoundnessOut,
  revertLoundnessInStatus,
  setLoundnessInStatus,
  setLoundnessOutStatus,
  updateInputType,
} = soundSlice.actions
const { setCanSpeakInPressSpeak, toggleCanSpeakInPressSpeak } =
  voiceChannelControlPanelSlice.actions

const REPORT_PAUSE = 500

/** What the user hears and sees of his own switches, and which of them moves another. */
export function followSwitches(): void {
  const play = (sound: SoundType) => getSingleInstance(SoundManager).soundPlay(sound, true)

  startAppListening({
    actionCreator: setLoundnessInStatus,
    effect({ payload }, { getOriginalState, getState }) {
      const isOpen = getState().common.sound.loundnessInStatus
      if (payload.toggleReason !== ToggleMicStatusReason.手动切换) return
      if (isOpen === getOriginalState().common.sound.loundnessInStatus) return
      play(isOpen ? SoundType.打开麦克风 : SoundType.关闭麦克风)
    },
  })
  // Whoever hears nobody doesn't talk either, until he listens again.
  startAppListening({
    actionCreator: setLoundnessOutStatus,
    effect({ payload: isOn }, { dispatch, getState }) {
      play(isOn ? SoundType.取消耳机静音 : SoundType.耳机静音)
      if (isOn) dispatch(revertLoundnessInStatus())
      else if (getState().common.sound.loundnessInStatus) dispatch(muteVoiceByLoundnessOut())
    },
  })
  startAppListening({
    actionCreator: updateInputType,
    effect: (_action, { dispatch }) => void dispatch(setCanSpeakInPressSpeak(false)),
  })
  startAppListening({
    predicate: (_action, now, before) =>
      selectVoiceChannelControl(before, 'canOnWheat') &&
      !selectVoiceChannelControl(now, 'canOnWheat') &&
      selectVoiceChannelControl(now, 'voiceMode') === VoiceMode.team,
    effect(_action, { dispatch }) {
      const toggleReason = ToggleMicStatusReason.组队模式下麦
      dispatch(setLoundnessInStatus({ status: false, toggleReason }))
    },
  })
  followSpeakingKey(play)
}

/** The key that the user holds to speak, wherever in the system he presses it. */
function followSpeakingKey(play: (sound: SoundType) => void) {
  const report = debounce(() => voiceDots.Point_200500J0400A_Click_dot(), REPORT_PAUSE)
  startAppListening({
    matcher: isAnyOf(setCanSpeakInPressSpeak, toggleCanSpeakInPressSpeak),
    effect(action, { getOriginalState, getState }) {
      const { connectStatus, canSpeakInPressSpeak: isHeld } = selectVoiceChannelControl(getState())
      const { loundnessInStatus, type } = getState().common.sound
      const wasHeld = selectVoiceChannelControl(getOriginalState(), 'canSpeakInPressSpeak')
      // Elsewhere the key has other uses.
      if (type !== INPUT_TYPE.按键说话 || isHeld === wasHeld || connectStatus === 'idle') return
      if (isHeld) report()
      if (!loundnessInStatus) {
        if (isHeld) notify('info', '麦克风静音中')
      } else if (toggleCanSpeakInPressSpeak.match(action) && connectStatus === 'connected')
        play(isHeld ? SoundType.开始按键说话 : SoundType.结束按键说话)
    },
  })
}
