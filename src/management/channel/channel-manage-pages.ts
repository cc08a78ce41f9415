import type { ComponentType } from 'react'
import type { IconType } from '../../components/Icon/Icon'
import { UserPermissionPage } from '../identity-groups/UserPermissionPage'
import { BaseSettingPage } from './BaseSettingPage'
import { ChannelBlackList } from './ChannelBlackList'
import { ChannelInfoPage } from './ChannelInfoPage'
import { ChannelJoinSetting } from './ChannelJoinSetting'

interface ChannelManagePage {
  /** By which analytics know it. */
  key: number
  title: string
  icon: IconType
  Page: ComponentType<{ firstChannelId: number }>
}

/** In menu order. The dialog opens on the first. */
export const CHANNEL_MANAGE_PAGES: readonly [ChannelManagePage, ...ChannelManagePage[]] = [
  { key: 1, title: '频道信息', icon: 'channel-info', Page: ChannelInfoPage },
  { key: 2, title: '频道加入设置', icon: 'join_setting', Page: ChannelJoinSetting },
  { key: 3, title: '通用设置', icon: 'base-setting', Page: BaseSettingPage },
  { key: 4, title: '身份组与权限', icon: 'user-manage', Page: UserPermissionPage },
  { key: 5, title: '黑名单', icon: 'block-user', Page: ChannelBlackList },
]
