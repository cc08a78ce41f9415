import { getStore } from '../store/app-store'
import { soundSlice } from './sound'
import { toggleLoundnessInStatusAction, voiceChannelControlPanelSlice } from './voice-connection'
import { INPUT_TYPE } from './voice-settings'

let speakState = false

/** The key that the user holds to speak goes down or comes up. One that is held repeats itself. */
export function voiceSpeakToggle(isPressed: boolean): void {
  if (isPressed === speakState) return
  speakState = isPressed
  getStore().dispatch(voiceChannelControlPanelSlice.actions.toggleCanSpeakInPressSpeak(isPressed))
}

export function voiceVoiceToggle(): void {
  const { dispatch, getState } = getStore()
  const { loundnessOutStatus } = getState().common.sound
  dispatch(soundSlice.actions.setLoundnessOutStatus(!loundnessOutStatus))
}

export function voiceTalkToggle(): void {
  const { dispatch, getState } = getStore()
  const { type, loundnessInStatus } = getState().common.sound
  if (type === INPUT_TYPE.自由发言) dispatch(toggleLoundnessInStatusAction(!loundnessInStatus))
}
