import { useEffect } from 'react'
import { SettingRow } from '../../../components/SettingRow/SettingRow'
import { useService } from '../../../services/service-look-up'
import { normalizeForHuman } from '../../hotkeys/for-human'
import { HotKeyInput } from '../../hotkeys/HotKeyInput'
import { usePcSettingStore } from '../../pc-setting'
import { SettingServices } from '../../setting-services'
import { settingsDots } from '../../settings-dots'
import { SettingPage } from '../SettingPage'

export function ScreenshotSetting() {
  const keys = usePcSettingStore('screenshot_keys')
  const service = useService(SettingServices)
  useEffect(() => settingsDots.Point_200500J09_Expose_Dot({ _b_name: '5' }), [])

  function change(keys: string[] = []) {
    service.updateScreenshotSetting(keys)
    const name = normalizeForHuman(keys.join('+').toUpperCase())
    settingsDots.Point_200500J09002_Click_Dot({ _com_name: name })
  }

  return (
    <SettingPage title="快捷键：">
      <SettingRow name="设置截图快捷键">
        <HotKeyInput
          label="设置截图快捷键"
          value={keys}
          onChange={change}
          needCombo
          disableMouseKey
        />
      </SettingRow>
    </SettingPage>
  )
}
