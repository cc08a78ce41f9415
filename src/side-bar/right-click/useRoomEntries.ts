import { useEffect, useState } from 'react'
import { LV2_RIGHT_MENU_PERMISSION_POINT_NAMES as points } from '#common/permission-points'
import { ChannelServices } from '../../channels/channel-services'
import { ChildChannelServices } from '../../channels/rooms/child-channel-services'
import { showRoomSettings } from '../../channels/rooms/room-dialogs'
import { SubChannelListServices } from '../../channels/rooms/sub-channel-list-services'
import { useQueryGroupBySubChannelId } from '../../channels/rooms/sub-channel-views'
import { useSecondChannelInfoByID } from '../../channels/rooms/sub-channels'
import type { MenuEntry } from '../../components/PopupMenu/MenuEntries'
import { notify } from '../../components/ToastHost/notify'
import { InteractServices } from '../../services/dialog-bus/interact-services'
import { useService } from '../../services/service-look-up'
import { sideBarDots } from '../side-bar-dots'
import { switchNotices } from './switch-notices'

/** What the server lets the user do with a room. */
export function useRoomEntries(firstChannelId: number, id: number) {
  const childChannels = useService(ChildChannelServices)
  const channels = useService(ChannelServices)
  const subChannels = useService(SubChannelListServices)
  const bus = useService(InteractServices)
  const room = useSecondChannelInfoByID(id)
  const groupId = useQueryGroupBySubChannelId(id)
  const isKnown = room !== undefined
  const [granted, setGranted] = useState<string[]>()
  useEffect(() => {
    if (!isKnown) return
    const fail = (text?: string) => {
      notify('info', text || '网络错误，请稍后再试~')
      setGranted([])
    }
    const request = childChannels
      .getLv2RightMenusSettingData(firstChannelId, id)
      .subscribe((reply) =>
        reply?.error === 0
          ? setGranted(reply.data?.secondChannelRightMenuList ?? [])
          : fail(reply?.msg),
      )
    return () => request.unsubscribe()
  }, [childChannels, firstChannelId, id, isKnown])

  const isNotified = Boolean(room?.notifyStatus)
  const noticeEntry = (label: string, isOn: boolean): MenuEntry => ({
    key: label,
    label,
    choice: 'one',
    isChecked: isNotified === isOn,
    onClick: () => {
      if (isNotified !== isOn) switchNotices(firstChannelId, [id], isOn)
    },
  })
  const table: Record<string, Omit<MenuEntry, 'key'>> = {
    [points.markRead]: {
      label: '消息标记为已读',
      onClick() {
        channels.markSubChannelMessageRead(firstChannelId, id)
        if (subChannels.getCurrentSecondChannelID() === id) subChannels.updateClearAllHint()
        const place = { _pinid: firstChannelId, _s_pinid: id, _group_id: groupId ?? '' }
        sideBarDots.Point_200500J01005_Click_Dot(place)
      },
    },
    [points.notify]: {
      label: '消息通知',
      note: isNotified ? '接收通知' : '不接收通知',
      entries: [noticeEntry('接收通知', true), noticeEntry('不接收通知', false)],
    },
  }
  table[points.setting] = {
    label: '子频道设置',
    onClick: () => showRoomSettings(id),
  }
  const identityGroupId = room?.subAdminIdentityGroupId
  if (identityGroupId) {
    table[points.subManage] = {
      label: '设置子频道管理员',
      onClick: () =>
        bus.emit('CLICK_GROUP_MENU', {
          type: 'DIALOG_ADD_SUB_CHANNEL_USER',
          subChannelId: id,
          identityGroupId,
        }),
    }
  }
  table[points.delete] = {
    label: '删除子频道',
    isDangerous: true,
    onClick: () => bus.emit('CLICK_GROUP_MENU', { type: 'DELETE_SUB_CHANNEL', subChannelId: id }),
  }
  const entries = Object.entries(table)
    .filter(([point]) => granted?.includes(point))
    .map(([key, entry]) => ({ key, ...entry }))
  return { entries, isLoading: isKnown && !granted }
}
