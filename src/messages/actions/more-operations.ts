import type { PopupPlace } from '../../components/Popup/Popup'
import { InteractServices } from '../../services/dialog-bus/interact-services'
import { getSingleInstance } from '../../services/service-look-up'
import { getStore } from '../../store/app-store'
import { actionDots } from './action-dots'
import type { ActionTarget } from './action-target'
import { type MessageAction, offeredActions } from './message-actions'
import { standingTo } from './standing'

export interface MenuRequest {
  at: PopupPlace
  target: ActionTarget
  actions: readonly MessageAction[]
}

/** Opens the menu of a message, where there is anything to choose. */
export function showMoreOperationPanel(
  place: 'menu' | 'more',
  target: ActionTarget,
  at: PopupPlace,
): void {
  const actions = offeredActions(place, standingTo(target, getStore().getState()), target.message)
  const bus = getSingleInstance(InteractServices)
  if (actions.length === 0) {
    bus.emit('CLOSE_OPRATION')
    return
  }
  bus.emit('SHOW_OPRATION', { at, target, actions })
  for (const { code } of actions) actionDots.view(target, code)
}
