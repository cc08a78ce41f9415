import type { ComponentType } from 'react'
import { AboutSetting } from './pages/AboutSetting'
import { CommonSetting } from './pages/CommonSetting'
import { NotifySetting } from './pages/NotifySetting'
import { ScreenshotSetting } from './pages/ScreenshotSetting'
import { SoundSetting } from './pages/SoundSetting'
import { VoiceSetting } from './pages/VoiceSetting'
import { confirmSignOut } from './sign-out'

export interface SettingMenuItem {
  /** By which others open the dialog on a page. */
  key: number
  title: string
  Page?: ComponentType
  needLogin?: boolean
  isDangerous?: boolean
  onClick?: (hide: () => void) => void
}

/** The page that the dialog opens on. */
export const defaultItem: SettingMenuItem = { key: 4, title: '消息通知', Page: NotifySetting }

/** In menu order. */
export const SETTING_MENU_ITEMS: readonly SettingMenuItem[] = [
  defaultItem,
  { key: 1, title: '语音设置', Page: VoiceSetting },
  { key: 2, title: '音效设置', Page: SoundSetting },
  { key: 5, title: '截图设置', Page: ScreenshotSetting },
  { key: 6, title: '通用设置', Page: CommonSetting },
  { key: 3, title: '关于', Page: AboutSetting },
  { key: 7, title: '退出登录', needLogin: true, isDangerous: true, onClick: confirmSignOut },
]
