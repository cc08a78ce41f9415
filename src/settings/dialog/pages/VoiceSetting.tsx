import { useEffect, useEffectEvent } from 'react'
import { Radio } from '../../../components/Radio/Radio'
import { SettingRow } from '../../../components/SettingRow/SettingRow'
import { useAppDispatch } from '../../../store/app-hooks'
import { soundSlice, useSoundSetting } from '../../../voice/sound'
import { HOT_KEY_TYPE, INPUT_TYPE, VOICE_EFFECT_MODE } from '../../../voice/voice-settings'
import { ZVRTC } from '../../../voice/zv-rtc'
import { HotKeyInput } from '../../hotkeys/HotKeyInput'
import { settingsDots } from '../../settings-dots'
import { DeviceRows } from '../DeviceRows'
import { LabeledSlider } from '../LabeledSlider'
import { MicTest } from '../MicTest'
import { SettingPage } from '../SettingPage'
import styles from '../settings.module.css'
import { useDevices } from '../useDevices'
import { useVolumePreview } from '../useVolumePreview'

const { actions } = soundSlice

export function VoiceSetting() {
  const { isLoaded, ...devices } = useDevices()
  const sound = useSoundSetting()
  const dispatch = useAppDispatch()
  const preview = useVolumePreview(sound.outputVolume)
  useExposure(isLoaded)

  function changeOutputVolume(volume: number) {
    dispatch(actions.setOutputVolume(volume))
    preview()
  }

  function changeMode(mode: INPUT_TYPE) {
    settingsDots.Point_200500J0A_Click_Dot({ _click_results: mode })
    dispatch(actions.updateInputType(mode))
  }

  const modeOf = (label: string, value: INPUT_TYPE) => (
    <Radio
      label={label}
      name="input-type"
      value={value}
      checked={sound.type === value}
      onChange={changeMode}
    />
  )

  return (
    <>
      <SettingPage title="设备和音量：">
        <DeviceRows {...devices} />
        <SettingRow name="麦克风输入音量">
          <LabeledSlider
            label="麦克风输入音量"
            max={300}
            value={sound.inputVolume}
            onChange={(volume) => dispatch(actions.setInputVolume(volume))}
          />
        </SettingRow>
        <SettingRow name="语音输出音量">
          <LabeledSlider
            label="语音输出音量"
            value={sound.outputVolume}
            onChange={changeOutputVolume}
          />
        </SettingRow>
        <MicTest />
      </SettingPage>
      <SettingPage title="输入模式与按键：">
        <SettingRow name="语音输入模式">
          <span className={styles.wide}>
            {modeOf('自由发言', INPUT_TYPE.自由发言)}
            {modeOf('按键说话', INPUT_TYPE.按键说话)}
          </span>
        </SettingRow>
        {sound.type === INPUT_TYPE.按键说话 ? (
          <HotKeyRow name="设置说话快捷键" slot={HOT_KEY_TYPE.设置说话快捷键} />
        ) : (
          <HotKeyRow name="麦克风开启/关闭快捷键" slot={HOT_KEY_TYPE.麦克风快捷键} />
        )}
        <HotKeyRow name="静音开启/关闭快捷键" slot={HOT_KEY_TYPE.静音快捷键} />
      </SettingPage>
      <EffectModes />
    </>
  )
}

const HOT_KEY_CODES = {
  [HOT_KEY_TYPE.麦克风快捷键]: 1,
  [HOT_KEY_TYPE.设置说话快捷键]: 2,
  [HOT_KEY_TYPE.静音快捷键]: 3,
}

function HotKeyRow({ name, slot }: { name: string; slot: HOT_KEY_TYPE }) {
  const dispatch = useAppDispatch()
  const hotKeys = useSoundSetting('hotKeys')

  function change(hk?: string[]) {
    dispatch(actions.updateHotKey({ type: slot, hk }))
    if (!hk) return
    settingsDots.Point_200500J0B_Click_Dot({ hotkeys: { [HOT_KEY_CODES[slot]]: hk.join('+') } })
  }

  return (
    <SettingRow name={name}>
      <HotKeyInput key={slot} label={name} value={hotKeys[slot]} onChange={change} />
    </SettingRow>
  )
}

const EFFECTS = [
  [VOICE_EFFECT_MODE.开黑模式, '开黑模式', '适合游戏开黑和日常聊天，可有效降低环境音的影响'],
  [
    VOICE_EFFECT_MODE.K歌模式,
    'K歌模式',
    '适合连麦k歌和音乐播放，对方可听到高品质的音乐 （佩戴耳机音质更佳）',
  ],
  [VOICE_EFFECT_MODE.降噪模式, '降噪模式', '适合在声音嘈杂的环境中使用，对方可听到更清楚的人声'],
] as const

function EffectModes() {
  const effectType = useSoundSetting('effectType')
  const dispatch = useAppDispatch()

  function change(mode: VOICE_EFFECT_MODE) {
    settingsDots.Point_200500J0C_Click_Dot({ _act_type: mode })
    ZVRTC.setAudioMode(mode)
    dispatch(actions.updateEffectType(mode))
  }

  return (
    <SettingPage title="音质设置：">
      {EFFECTS.map(([mode, label, note]) => (
        <div key={mode} className={styles.effect}>
          <Radio
            label={label}
            name="effect"
            value={mode}
            checked={effectType === mode}
            onChange={change}
          />
          <p>{note}</p>
        </div>
      ))}
    </SettingPage>
  )
}

/** Tells once what the page was opened with. */
function useExposure(isLoaded: boolean) {
  const { type, effectType, hotKeys } = useSoundSetting()
  const report = useEffectEvent(() => {
    const textOf = (slot: HOT_KEY_TYPE) => hotKeys[slot]?.join('+') ?? ''
    settingsDots.Point_200500J09_Expose_Dot({
      _b_name: '1',
      _com_name: type,
      _act_type: effectType,
      hotkeys: {
        1: textOf(HOT_KEY_TYPE.麦克风快捷键),
        2: textOf(HOT_KEY_TYPE.设置说话快捷键),
        3: textOf(HOT_KEY_TYPE.静音快捷键),
      },
    })
  })
  useEffect(() => {
    if (isLoaded) report()
  }, [isLoaded])
}
