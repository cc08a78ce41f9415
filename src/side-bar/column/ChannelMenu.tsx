import { useRef, useState } from 'react'
import { dot } from '../../analytics/dots'
import type { ChannelMenuAction } from '../../channels/dialog-events'
import { useCheckIsLv1Owner } from '../../channels/me/membership'
import { useCurrentVisitChannelID } from '../../channels/visit/current-visit'
import { Badge } from '../../components/Badge/Badge'
import { Icon } from '../../components/Icon/Icon'
import { IconButton } from '../../components/IconButton/IconButton'
import { PopupMenu } from '../../components/PopupMenu/PopupMenu'
import { InteractServices } from '../../services/dialog-bus/interact-services'
import { useService } from '../../services/service-look-up'
import type { RootState } from '../../start/create-store'
import { useAppSelector } from '../../store/app-hooks'
import { useFounderGuide } from './useFounderGuide'

type Permissions = RootState['permissionReducer']['lv1ChannelPermissionData']

interface Entry {
  action: ChannelMenuAction
  label: string
  /** The entry's number in analytics. */
  code: number
  isShown?: (permissions: Permissions) => boolean
}

const ENTRIES: readonly Entry[] = [
  { action: 'SET_MY_PROFILE', label: '我的资料', code: 5 },
  { action: 'CHANNEL_MANAGE', label: '频道管理', code: 1, isShown: ({ moreManage }) => moreManage },
  {
    action: 'CREATE_GROUP',
    label: '创建分组',
    code: 2,
    isShown: ({ moreCreateGroup }) => moreCreateGroup,
  },
  {
    action: 'CREATE_SUBCHANNEL',
    label: '创建子频道',
    code: 3,
    isShown: ({ moreCreateSubChannel }) => moreCreateSubChannel,
  },
  { action: 'SET_CHANNEL_NOTIFY', label: '消息通知', code: 6 },
  { action: 'EXIT_CHANNEL', label: '退出频道', code: 4, isShown: ({ exit }) => exit },
]

const BEFORE_BUTTON_END = 76

const send = (action_code: string, event_id: number, ext: object) =>
  dot.report(action_code, event_id, { ...ext })

/** What a member can do with the open channel. */
export function ChannelMenu({ className }: { className?: string | undefined }) {
  const bus = useService(InteractServices)
  const _pinid = useCurrentVisitChannelID('firstChannelId')
  const permissions = useAppSelector((state) => state.permissionReducer.lv1ChannelPermissionData)
  const { isPending, finish } = useFounderGuide()
  const [place, setPlace] = useState<{ x: number; y: number }>()
  const button = useRef<HTMLButtonElement>(null)
  const entries = ENTRIES.filter(({ isShown }) => isShown?.(permissions) ?? true)
  const hasLine = !useCheckIsLv1Owner() && permissions.moreCreateGroup
  const _badge_status = isPending('step4') ? '1' : '0'
  const reportManaging = (event_id: number) => {
    if (permissions.moreManage) send('200500J0100Y', event_id, { _pinid, _badge_status })
  }
  return (
    <>
      <IconButton
        ref={button}
        label="更多"
        className={className ?? ''}
        aria-haspopup="menu"
        onClick={({ currentTarget }) => {
          if (place) return setPlace(undefined)
          const { right, bottom } = currentTarget.getBoundingClientRect()
          setPlace({ x: right - BEFORE_BUTTON_END, y: bottom })
          send('200500J0100X', 1, { _pinid, _badge_status })
          finish('step3')
          send('200500J0L', 2, { _pinid })
          reportManaging(3)
        }}
      >
        <Icon type="more" size={18} />
        {isPending('step3') && <Badge />}
      </IconButton>
      {place && (
        <PopupMenu
          at={place}
          button={button}
          label="频道菜单"
          onClose={() => setPlace(undefined)}
          entries={entries.map(({ action, label, code }, index) => ({
            key: action,
            label,
            endsGroup: hasLine && entries[index + 1]?.action === 'SET_CHANNEL_NOTIFY',
            hasNews: action === 'CHANNEL_MANAGE' && isPending('step4'),
            onClick() {
              bus.emit('CLICK_CHANNEL_MENU', action)
              send('200500J0L', 1, { _pinid, _b_name: code })
              if (action !== 'CHANNEL_MANAGE') return
              reportManaging(1)
              finish('step4')
            },
          }))}
        />
      )}
    </>
  )
}
