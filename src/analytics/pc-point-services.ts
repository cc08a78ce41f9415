import { selectCurrentVisitChannelID } from '../channels/current-visit'
import { Service } from '../services/service-base'
import { getStore } from '../store/app-store'
import { selectSoundSetting } from '../voice/sound'
import { selectVoiceChannelControl } from '../voice/voice-connection'
import { INPUT_TYPE, VoiceMode } from '../voice/voice-settings'
import { pczvsub } from './pczvsub'

type Ext = Record<string, unknown>

const CLICK = 1
const VIEW = 2
const EXPOSURE = 3

/** Dots never disturb whoever sends them. */
function send(action_code: string, event_id: number, ext: Ext = {}, type = 1): void {
  pczvsub({ action_code, event_id, type, ext }).catch(() => {})
}

const toPairs = (record: object = {}) =>
  Object.entries(record)
    .map(([key, value]) => `${key}#${value}`)
    .join(',')

const currentSource = () => String(selectCurrentVisitChannelID().fromSource ?? '')

const withVersion = (ext: Ext) => ({ _pin_ver: hostChannel.environment.version, ...ext })

interface SettingsPage extends Ext {
  funcPosStatus?: object
  hotkeys?: object
  soundSetTypeStatus?: object
}

interface QuickRead extends Ext {
  _s_pinid_list: (number | string)[]
}

/** The dots that this client defines, by where they are sent. */
export class PcPointServices extends Service {
  static Point_200500J05_Dot = () => send('200500J05', 0, {}, 0)

  /** The title bar: pinned (1) or no longer pinned (2), letters, settings, the update. */
  static Point_200500J06_Click_Dot = (click_results: 1 | 2) =>
    send('200500J06', CLICK, { click_results })
  static Point_200500J07_Click_Dot = () => send('200500J07', CLICK)
  static Point_200500J08_Click_Dot = () => send('200500J08', CLICK)
  static Point_200500J0E_Expose_Dot = (ext: Ext) => send('200500J0E', EXPOSURE, withVersion(ext))
  static Point_200500J0F_Click_Dot = (ext: Ext) =>
    pczvsub({ action_code: '200500J0F', event_id: CLICK, type: 1, ext: withVersion(ext) })

  /** The settings. */
  static Point_200500J09_Expose_Dot({
    funcPosStatus,
    hotkeys,
    soundSetTypeStatus,
    ...ext
  }: SettingsPage) {
    send('200500J09', VIEW, {
      ...ext,
      _func_pos: toPairs(funcPosStatus),
      _com_type: toPairs(hotkeys),
      _sound_set_type: toPairs(soundSetTypeStatus),
    })
  }
  static Point_200500J0A_Click_Dot = (ext: Ext) => send('200500J0A', CLICK, ext)
  // The server counts hotkeys under the code of the voice settings.
  static Point_200500J0B_Click_Dot = ({ hotkeys }: { hotkeys: object }) =>
    send('200500J0A', CLICK, { _com_type: toPairs(hotkeys) })
  static Point_200500J0C_Click_Dot = (ext: Ext) => send('200500J0C', CLICK, ext)
  static Point_200500J0D_Click_Dot = (ext: Ext) => send('200500J0D', CLICK, ext)
  static Point_200500J09001_Click_Dot = (ext: Ext) => send('200500J09001', CLICK, ext)
  static Point_200500J09002_Click_Dot = (ext: Ext) => send('200500J09002', CLICK, ext)
  static Point_200500J09003_Click_Dot = (ext: Ext) => send('200500J09003', CLICK, ext)

  /** The join bar and the voice room's stage. */
  static Point_200500J0G_Expose_Dot = (ext: Ext) =>
    send('200500J0G', VIEW, { ...ext, _url_source: currentSource() })
  static Point_200500J0H_Click_Dot = (ext: Ext) =>
    send('200500J0H', CLICK, { ...ext, _url_source: currentSource() })
  static Point_200500J04003_Expose_Dot = (ext: Ext) => send('200500J04003', VIEW, withVersion(ext))

  /** The side bar. */
  static Point_200500J0K_Click_Dot = () => send('200500J0K', CLICK)
  static Point_200500J0100V_Click_dot = () => send('200500J0100V', CLICK)
  static Point_200500J01004_Click_Dot = ({ _s_pinid_list, ...ext }: QuickRead) =>
    send('200500J01004', CLICK, { ...ext, _s_pinid_list: _s_pinid_list.join(',') })
  static Point_200500J01005_Click_Dot = (ext: Ext) => send('200500J01005', CLICK, ext)
  static Point_200500J01009_Click_dot = (ext: Ext) => send('200500J01009', CLICK, ext)
  static Point_200500J0400A_Click_dot() {
    const state = getStore().getState()
    const voice = selectVoiceChannelControl(state)
    const isConnected = voice.connectStatus === 'connected'
    const whileConnected = (value: unknown) => (isConnected ? String(value) : '')
    send('200500J0400A', CLICK, {
      _pinid: whileConnected(voice.firstChannelID),
      _s_pinid: whileConnected(voice.secondChannelID),
      _is_voice_pin: whileConnected(1),
      _voice_pin_mode: whileConnected(voice.voiceMode === VoiceMode.free ? 1 : 2),
      _com_name: selectSoundSetting(state, 'type') === INPUT_TYPE.按键说话 ? '2' : '1',
    })
  }

  /** Signing in and out. */
  static Point_200500J01019_Click_dot = (ext: Ext) => send('200500J01019', CLICK, ext)
  static Point_200500J01019_Expose_dot = (ext: Ext) => send('200500J01019', EXPOSURE, ext)
  static Point_200500J0101A_Click_dot = (ext: Ext) => send('200500J0101A', CLICK, ext)
  static Point_200500J0101A_Expose_dot = () => send('200500J0101A', EXPOSURE)
  static Point_LoginSuccess_Dot = (ext: Ext) => send('200500J0101B', CLICK, ext)
  static Point_LoginFail_Dot = (ext: Ext) => send('200500J0101C', CLICK, ext)
  static Point_ExitLogin_Expose_Dot = (ext: Ext) => send('200500J0101D', EXPOSURE, ext)
  static Point_ExitLogin_Click_Dot = (ext: Ext) => send('200500J0101D', CLICK, ext)

  /** The tray's pop-up of messages. */
  static Point_200500K01001_Click_Dot = (ext: Ext) => send('200500K01001', CLICK, ext)
  static Point_200500K01001_Expose_Dot = (ext: Ext) => send('200500K01001', EXPOSURE, ext)
}
