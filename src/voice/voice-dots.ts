import { dot, type Ext, withVersion } from '../analytics/dots'
import { getStore } from '../store/app-store'
import { selectSoundSetting } from './sound'
import { selectVoiceChannelControl } from './voice-connection'
import { INPUT_TYPE, VoiceMode } from './voice-settings'

/** @planned */
export const voiceDots = {
  Point_200500J04003_Expose_Dot: (ext: Ext) => dot.view('200500J04003', withVersion(ext)),
  /** The side bar's voice console. */
  Point_200500J0400A_Click_dot() {
    const state = getStore().getState()
    const voice = selectVoiceChannelControl(state)
    const isConnected = voice.connectStatus === 'connected'
    const whileConnected = (value: unknown) => (isConnected ? String(value) : '')
    dot.click('200500J0400A', {
      _pinid: whileConnected(voice.firstChannelID),
      _s_pinid: whileConnected(voice.secondChannelID),
      _is_voice_pin: whileConnected(1),
      _voice_pin_mode: whileConnected(voice.voiceMode === VoiceMode.free ? 1 : 2),
      _com_name: selectSoundSetting(state, 'type') === INPUT_TYPE.按键说话 ? '2' : '1',
    })
  },
}
