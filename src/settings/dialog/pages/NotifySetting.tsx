import { useEffect, useEffectEvent } from 'react'
import { SwitchRow } from '../../../components/SettingRow/SettingRow'
import { useService } from '../../../services/service-look-up'
import { usePcSettingStore } from '../../pc-setting'
import { SettingServices } from '../../setting-services'
import { settingsDots } from '../../settings-dots'
import { SettingPage } from '../SettingPage'

const ROWS = [
  {
    field: 'message_notify',
    name: '开启聊天频道消息通知',
    description: '当有@消息或允许接收通知的子频道有新消息时，会在任务栏或用桌面系統提示通知你',
  },
  {
    field: 'taskbar_blinking',
    name: '任务栏闪烁',
    description: '当有@有新消息时，会有任务栏闪烁提示',
  },
  {
    field: 'system_notify',
    name: '开启桌面通知',
    description: '有新消息时，会有桌面系统提示',
  },
] as const

export function NotifySetting() {
  const settings = usePcSettingStore()
  const service = useService(SettingServices)
  const rows = api.isMac() ? ROWS.slice(0, 1) : ROWS
  const report = useEffectEvent(() => {
    const told = api.isWin() ? ROWS : ROWS.slice(0, 1)
    const states = told.map(({ field }, index) => [index + 1, Number(settings[field])])
    settingsDots.Point_200500J09_Expose_Dot({
      _b_name: '4',
      funcPosStatus: Object.fromEntries(states),
    })
  })
  useEffect(() => report(), [])
  return (
    <SettingPage title="通知状态：">
      {rows.map(({ field, name, description }, index) => {
        const isOn = settings[field]
        const toggle = () => {
          const ext = { _b_name: String(index + 1), _is_open: isOn ? '0' : '1' }
          settingsDots.Point_200500J09001_Click_Dot(ext)
          service.updatePcSetting({ [field]: !isOn })
        }
        return <SwitchRow key={field} {...{ name, description, isOn }} onToggle={toggle} />
      })}
    </SettingPage>
  )
}
