import { useEffect } from 'react'
import { isChatType } from '#common/channel-kinds'
import { useSecondChannelInfoByID } from '../../channels/rooms/sub-channels'
import { useService } from '../../services/service-look-up'
import { useRetries } from '../../timing/useRetries'
import { CollapsePanel } from './CollapsePanel'
import { ExpandPanel } from './ExpandPanel'
import { useTopData } from './top-message'
import { type Room, TopMessageServices } from './top-message-services'

/** Above the messages of a room: the pinned one, or all that ever were. */
export function TopPanel(room: Room) {
  const type = useSecondChannelInfoByID(room.secondChannelId)?.secondChannelType
  return isChatType(type) && <Pins {...room} />
}

function Pins({ firstChannelId, secondChannelId }: Room) {
  const room = { firstChannelId, secondChannelId }
  const service = useService(TopMessageServices)
  const { topPanelStatus, hasCurrentFailed } = useTopData()
  const isExpanded = topPanelStatus !== 0
  useEffect(
    () => service.follow({ firstChannelId, secondChannelId }),
    [service, firstChannelId, secondChannelId],
  )
  useRetries(hasCurrentFailed, () => service.getCurrent(room))
  useEffect(() => {
    if (!isExpanded) return
    const close = ({ target }: MouseEvent) => {
      // What was opened from the panel belongs to it.
      const isOnPage = target instanceof Element && target.closest('#root') !== null
      if (isOnPage && !target.closest('dialog')) service.closeExpandPanel()
    }
    document.addEventListener('click', close)
    return () => document.removeEventListener('click', close)
  }, [service, isExpanded])
  return isExpanded ? <ExpandPanel {...room} /> : <CollapsePanel {...room} />
}
