import { InteractServices } from '../../services/dialog-bus/interact-services'
import { getSingleInstance } from '../../services/service-look-up'

export const showRoomSettings = (subChannelID: number) =>
  getSingleInstance(InteractServices).emit('CLICK_GROUP_MENU', {
    type: 'DIALOG_SET_SUB_CHANNEL',
    subChannelID,
  })
