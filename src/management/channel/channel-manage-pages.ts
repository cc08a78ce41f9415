import type { ComponentType } from 'react'
import type { IconType } from '../../components/Icon/Icon'
import { BaseSettingPage } from './BaseSettingPage'

interface ChannelManagePage {
  /** By which analytics know it. */
  key: number
  title: string
  icon: IconType
  Page: ComponentType<{ firstChannelId: number }>
}

/** In menu order. The dialog opens on the first. */
export const CHANNEL_MANAGE_PAGES: readonly [ChannelManagePage, ...ChannelManagePage[]] = [
  { key: 3, title: '通用设置', icon: 'base-setting', Page: BaseSettingPage },
]
