import { useEffect } from 'react'
import { SwitchRow } from '../../../components/SettingRow/SettingRow'
import { useService } from '../../../services/service-look-up'
import { usePcSettingStore } from '../../pc-setting'
import { SettingServices } from '../../setting-services'
import { settingsDots } from '../../settings-dots'
import { SettingPage } from '../SettingPage'

export function CommonSetting() {
  const minimize = usePcSettingStore('minimize')
  const service = useService(SettingServices)
  useEffect(() => settingsDots.Point_200500J09_Expose_Dot({ _b_name: '6' }), [])

  function toggle() {
    settingsDots.Point_200500J09003_Click_Dot({ _is_open: minimize ? '0' : '1' })
    service.updateCommonSetting({ minimize: !minimize })
  }

  return (
    <SettingPage title="通用设置：">
      <SwitchRow
        name="关闭时最小化到托盘"
        description="点击关闭按钮时将应用最小化到系统托盘"
        isOn={minimize}
        onToggle={toggle}
      />
    </SettingPage>
  )
}
