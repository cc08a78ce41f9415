import { useState } from 'react'
import { streamDot } from '../../analytics/dots'
import { useCheckIsLv1Visitor } from '../../channels/me/membership'
import { useCurrentVisitChannelID } from '../../channels/visit/current-visit'
import { readPlace } from '../../channels/visit/place'
import { PopupMenu } from '../../components/PopupMenu/PopupMenu'
import { useInteractEvents } from '../../services/dialog-bus/useInteractEvents'
import { findTarget, type RightClickTarget } from './target'
import { useFreeAreaEntries } from './useFreeAreaEntries'
import { useGroupEntries } from './useGroupEntries'
import { useRoomEntries } from './useRoomEntries'

interface Opened {
  at: { x: number; y: number }
  target: RightClickTarget
  /** Each right click opens a menu of its own. */
  count: number
}

/** The menu of whatever the right button hit in the side bar. */
export function MouseRightMenu() {
  const isVisitor = useCheckIsLv1Visitor()
  const firstChannelId = useCurrentVisitChannelID('firstChannelId')
  const [opened, setOpened] = useState<Opened>()
  const close = () => setOpened(undefined)
  useInteractEvents(({ type, data }) => {
    if (type !== 'SHOW_DIALOG' || typeof data !== 'object' || !('type' in data)) return
    if (data.type !== 'showLeftAsideMouseRightMenu') return
    const { clientX: x, clientY: y, target: clicked } = data.event
    const target = findTarget(clicked)
    if (target) report(target.code)
    setOpened((before) => target && { at: { x, y }, target, count: (before?.count ?? 0) + 1 })
  })
  if (!opened || isVisitor) return null

  const { at, target, count } = opened
  const props = { at, firstChannelId, id: Number(target.id), onClose: close }
  if (target.role === 'subchannel') return <RoomMenu key={count} {...props} />
  if (target.role === 'group' && target.id) return <GroupMenu key={count} {...props} />
  return target.role === 'subchannellist' && <FreeAreaMenu key={count} at={at} onClose={close} />
}

interface MenuProps {
  at: { x: number; y: number }
  firstChannelId: number
  id: number
  onClose: () => void
}

function RoomMenu({ id, firstChannelId, ...menu }: MenuProps) {
  const { entries, isLoading } = useRoomEntries(firstChannelId, id)
  if (!isLoading && entries.length === 0) return null
  return <PopupMenu {...menu} label="子频道菜单" entries={entries} isLoading={isLoading} />
}

function GroupMenu({ id, firstChannelId, ...menu }: MenuProps) {
  const entries = useGroupEntries(firstChannelId, id)
  return entries.length > 0 && <PopupMenu {...menu} label="分组菜单" entries={entries} />
}

/** Of the place below the rooms. */
function FreeAreaMenu(menu: Pick<MenuProps, 'at' | 'onClose'>) {
  const entries = useFreeAreaEntries()
  return entries.length > 0 && <PopupMenu {...menu} label="子频道列表菜单" entries={entries} />
}

function report(_com_type: number) {
  const ext = { _pinid: readPlace().firstChannelId, _com_type }
  streamDot.expose('170102203009', ext)
}
