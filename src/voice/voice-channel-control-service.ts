import { Service } from '../signin/service-base'
import { soundSlice } from './sound'
import { toggleLoundnessInStatusAction, voiceChannelControlPanelSlice } from './voice-connection'
import { INPUT_TYPE } from './voice-settings'

/** What the user does to his own voice, from wherever he does it. */
export class VoiceChannelControlService extends Service {
  #speakState = false

  /** The key that he holds to speak goes down or comes up. One that is held repeats itself. */
  voiceSpeakToggle(isPressed: boolean): void {
    if (isPressed === this.#speakState) return
    this.#speakState = isPressed
    this.dispatch(voiceChannelControlPanelSlice.actions.toggleCanSpeakInPressSpeak(isPressed))
  }

  voiceVoiceToggle(): void {
    const { loundnessOutStatus } = this.getState().common.sound
    this.dispatch(soundSlice.actions.setLoundnessOutStatus(!loundnessOutStatus))
  }

  voiceTalkToggle(): void {
    const { type, loundnessInStatus } = this.getState().common.sound
    if (type === INPUT_TYPE.自由发言)
      this.dispatch(toggleLoundnessInStatusAction(!loundnessInStatus))
  }
}
