import { dot, type Ext, streamDot, withVersion } from '../analytics/dots'
import { pczvsub } from '../analytics/pczvsub'
import { selectGroupBySubChannelId } from '../channels/rooms/sub-channel-views'
import { selectSubChannelInfoById } from '../channels/rooms/sub-channels'
import { getStore } from '../store/app-store'
import { selectSoundSetting } from './sound'
import { selectVoiceChannelControl } from './voice-connection'
import { INPUT_TYPE, VoiceMode } from './voice-settings'

/** Where the user talks; empty texts while he doesn't. */
function connection() {
  const voice = selectVoiceChannelControl(getStore().getState())
  const isConnected = voice.connectStatus === 'connected'
  const whileConnected = (value: unknown) => (isConnected ? String(value) : '')
  return {
    isConnected,
    place: {
      _pinid: whileConnected(voice.firstChannelID),
      _s_pinid: whileConnected(voice.secondChannelID),
    },
    mode: { _voice_pin_mode: whileConnected(voice.voiceMode === VoiceMode.free ? 1 : 2) },
    flag: { _is_voice_pin: isConnected ? '1' : '0' },
  }
}

const inputType = () =>
  selectSoundSetting(getStore().getState(), 'type') === INPUT_TYPE.按键说话 ? '2' : '1'

const clickSwitch = (code: string, _click_results: string) => {
  const { place, mode, flag } = connection()
  dot.click(code, { ...place, ...flag, ...mode, _click_results })
}

export const voiceDots = {
  /** In the bar of one conversation. */
  clickBar(code: string) {
    const state = getStore().getState()
    const { firstChannelID: _pinid, secondChannelID: _s_pinid } = selectVoiceChannelControl(state)
    const { needPassword } = selectSubChannelInfoById(state, _s_pinid) ?? {}
    const _group_id = selectGroupBySubChannelId(state, _s_pinid)
    streamDot.click(code, { _pinid, _s_pinid, _group_id, _msg: needPassword ? '1' : '0' })
  },
  /** Somebody enters the connection's room, or leaves it again. */
  pageView(record: { event_id: number; type: number; dur?: number; ext: Ext }) {
    const { voiceMode } = selectVoiceChannelControl(getStore().getState())
    const ext = { ...record.ext, _voice_pin_mode: voiceMode === VoiceMode.free ? 1 : 2 }
    pczvsub({ action_code: '200500J04002', ...record, ext }).catch(() => {})
  },
  Point_200500J04003_Expose_Dot: (ext: Ext) => dot.view('200500J04003', withVersion(ext)),
  /** The side bar's voice console. */
  exposeConsole() {
    const { loundnessInStatus, loundnessOutStatus } = getStore().getState().common.sound
    const { place, flag } = connection()
    dot.expose('200500J04004', {
      ...flag,
      ...place,
      _com_name: inputType(),
      _mic_b_status: loundnessInStatus ? '1' : '0',
      _sound_b_status: loundnessOutStatus ? '1' : '0',
    })
  },
  clickPath() {
    const { place, mode } = connection()
    dot.click('200500J04005', { ...place, ...mode })
  },
  clickExit() {
    const { place, mode } = connection()
    dot.click('200500J04006', { ...place, ...mode })
  },
  /** The microphone. */
  Point_200500J04007_Click_dot: (result: string) => clickSwitch('200500J04007', result),
  /** The speaker. */
  Point_200500J04008_Click_dot: (result: string) => clickSwitch('200500J04008', result),
  clickSettings() {
    const { place, mode, flag } = connection()
    dot.click('200500J04009', { ...place, ...flag, ...mode })
  },
  /** How the user speaks: he has chosen it, or pressed the key. */
  Point_200500J0400A_Click_dot() {
    const { isConnected, place, mode } = connection()
    dot.click('200500J0400A', {
      ...place,
      ...mode,
      _is_voice_pin: isConnected ? '1' : '',
      _com_name: inputType(),
    })
  },
}
