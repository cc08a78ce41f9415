import { InteractServices } from '../../services/dialog-bus/interact-services'
import { getSingleInstance } from '../../services/service-look-up'
import type {} from '../dialog-events'

/** For the open room. */
export const showPublishLottery = () =>
  getSingleInstance(InteractServices).emit('CLICK_PUBLISH_LOTTERY', 'DIALOG_PUBLISH_LOTTERY')
