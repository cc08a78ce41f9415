import { InteractServices } from '../../services/dialog-bus/interact-services'
import { getSingleInstance } from '../../services/service-look-up'
import type { ActionTarget } from '../actions/action-target'

/** Asks what is wrong with the message. */
export const showReport = (target: ActionTarget) =>
  getSingleInstance(InteractServices).emit('SHOW_REPORT', target)
