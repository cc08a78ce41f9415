import MuiSwitch from '@mui/material/Switch'
import { useEffect, useEffectEvent } from 'react'
import { Icon } from '../../../components/Icon/Icon'
import { IconButton } from '../../../components/IconButton/IconButton'
import { SettingRow } from '../../../components/SettingRow/SettingRow'
import { useService } from '../../../services/service-look-up'
import { useAppDispatch } from '../../../store/app-hooks'
import { soundSlice, useSoundHintEntities, useSoundSetting } from '../../../voice/sound'
import { SoundManager } from '../../../voice/sound-manager'
import { type HintSound, SOUND_CONFIG } from '../../../voice/sounds'
import { settingsDots } from '../../settings-dots'
import { LabeledSlider } from '../LabeledSlider'
import { SettingPage } from '../SettingPage'
import styles from '../settings.module.css'
import { useVolumePreview } from '../useVolumePreview'

export function SoundSetting() {
  const dispatch = useAppDispatch()
  const sounds = useService(SoundManager)
  const entities = useSoundHintEntities()
  const volume = useSoundSetting('volume')
  const preview = useVolumePreview(volume)
  const rows = SOUND_CONFIG.map((sound) => entities[sound.urlKey] ?? sound)

  const report = useEffectEvent(() => {
    const states = rows.map(({ dotId, isHit }) => [dotId, isHit ? '1' : '0'])
    const soundSetTypeStatus = Object.fromEntries(states)
    settingsDots.Point_200500J09_Expose_Dot({ _b_name: '2', soundSetTypeStatus })
  })
  useEffect(() => report(), [])

  function changeVolume(volume: number) {
    dispatch(soundSlice.actions.setVolume(volume))
    preview()
  }

  function toggle(sound: HintSound) {
    const isHit = !sound.isHit
    sounds.soundToggle(sound, isHit)
    const ext = { _sound_set_type: `${sound.dotId}#${Number(isHit)}` }
    settingsDots.Point_200500J0D_Click_Dot(ext)
  }

  return (
    <SettingPage title="提示音管理：">
      <SettingRow name="提示音量">
        <LabeledSlider label="提示音量" value={volume} onChange={changeVolume} />
      </SettingRow>
      {rows.map((sound) => (
        <SettingRow key={sound.urlKey} name={sound.name}>
          <span className={styles.controls}>
            <IconButton
              label={`试听${sound.name}`}
              onClick={() => sounds.palyTestSound(sound.type)}
            >
              <Icon type="sound" size={18} />
            </IconButton>
            <MuiSwitch
              checked={sound.isHit}
              onChange={() => toggle(sound)}
              slotProps={{ input: { 'aria-label': sound.name } }}
            />
          </span>
        </SettingRow>
      ))}
    </SettingPage>
  )
}
