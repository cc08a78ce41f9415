import type { MouseEvent } from 'react'
import { readPlace } from '../channels/visit/place'
import { getSingleInstance } from '../services/service-look-up'
import { UserCardService } from './user-card-service'
import { UserRightMenuService } from './user-right-menu-service'

interface Offset {
  left?: number
  top?: number
}

/** For whatever shows a member of the open channel: a click opens his card, a right click his menu. */
export const memberClicks = (hashUid: string, offset?: Offset) => ({
  onClick({ currentTarget }: MouseEvent) {
    const { firstChannelId, secondChannelId } = readPlace()
    const box = currentTarget.getBoundingClientRect()
    getSingleInstance(UserCardService).openUserCard(box, hashUid, firstChannelId, secondChannelId)
  },
  onContextMenu(event: MouseEvent) {
    event.preventDefault()
    event.stopPropagation()
    const { firstChannelId, secondChannelId } = readPlace()
    const menu = getSingleInstance(UserRightMenuService)
    menu.showMenu(event.currentTarget, firstChannelId, secondChannelId, hashUid, offset)
  },
})
