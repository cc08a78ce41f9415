import type {} from '../services/dialog-bus/events'
import type { ActionTarget } from './actions/action-target'
import type { MenuRequest } from './actions/more-operations'
import type { MessageDialogRequest } from './reactions/message-dialog'
import type { PickerRequest } from './reactions/reaction-picker'

declare module '../services/dialog-bus/events' {
  interface InteractEvents {
    SHOW_DECLARE: MessageDialogRequest
    CLOSE_DECLARE: undefined
    SHOW_OPRATION: MenuRequest
    CLOSE_OPRATION: undefined
    SHOW_EMOJI_FLOAT_PANEL: PickerRequest
    CLOSE_EMOJI_FLOAT_PANEL: undefined
    SHOW_REPORT: ActionTarget
    CLOSE_REPORT: undefined
  }
}
