import { useEffect } from 'react'
import { normalizeHotKeyCode } from '#common/hotkeys/combination'
import { useSoundSetting } from '../../voice/sound'
import { voiceSpeakToggle, voiceTalkToggle, voiceVoiceToggle } from '../../voice/voice-keys'
import { HOT_KEY_TYPE } from '../../voice/voice-settings'
import { usePcSettingStore } from '../pc-setting'
import { combi2HotKeyCode } from './hot-key-code'
import { takeScreenshot } from './screenshot'

type Dispatched = Parameters<Parameters<typeof api.hotkeyProxy.on<'onHotKeyDispatch'>>[1]>

const TOGGLE_PAUSE = 100

/** Takes several calls at once for one. Timers would keep it waiting while the window is hidden. */
function atMostOnce(act: () => void): () => void {
  let last = Number.NEGATIVE_INFINITY
  return () => {
    const now = performance.now()
    if (now - last > TOGGLE_PAUSE) act()
    last = now
  }
}

/** The hotkeys that the user has set act as long as the window's content stands. */
export function useHotKeyRegister() {
  useScreenshotHotKey()
  useVoiceHotKeys()
}

const textOf = (combination?: readonly string[] | null) =>
  normalizeHotKeyCode(combi2HotKeyCode(combination), api.isMac())

function useScreenshotHotKey() {
  const keys = usePcSettingStore('screenshot_keys')
  useEffect(() => {
    const { hotkeyProxy } = api
    const key = textOf(keys)
    const hotKeyCode = combi2HotKeyCode(keys)
    hotkeyProxy.registeHotKey({ name: 'screenshot', displayName: '截图', hotKeyCode })
    const listener = (hotKey: Dispatched[0]) => {
      if (hotKey.key === key) takeScreenshot(3)
    }
    hotkeyProxy.on('onHotKeyReleased', listener)
    return () => hotkeyProxy.off('onHotKeyReleased', listener)
  }, [keys])
}

function useVoiceHotKeys() {
  const hotKeys = useSoundSetting('hotKeys')
  useEffect(() => {
    const { hotkeyProxy } = api
    for (const [name, slot] of Object.entries(HOT_KEY_TYPE)) {
      hotkeyProxy.registeHotKey({ name, hotKeyCode: combi2HotKeyCode(hotKeys[slot]) })
    }
    const toggleSpeaker = atMostOnce(voiceVoiceToggle)
    const toggleMicrophone = atMostOnce(voiceTalkToggle)
    const keys = hotKeys.map(textOf)
    const listener = (...[{ key }, { keyOrMouseType }]: Dispatched) => {
      const slot = keys.indexOf(key)
      if (slot === HOT_KEY_TYPE.设置说话快捷键) voiceSpeakToggle(keyOrMouseType === 'pressed')
      if (keyOrMouseType !== 'released') return
      if (slot === HOT_KEY_TYPE.静音快捷键) toggleSpeaker()
      if (slot === HOT_KEY_TYPE.麦克风快捷键) toggleMicrophone()
    }
    hotkeyProxy.on('onHotKeyDispatch', listener)
    return () => hotkeyProxy.off('onHotKeyDispatch', listener)
  }, [hotKeys])
}
