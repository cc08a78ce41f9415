import type {} from '../services/dialog-bus/events'
import type { MenuRequest } from './actions/more-operations'

declare module '../services/dialog-bus/events' {
  interface InteractEvents {
    SHOW_DECLARE: object
    CLOSE_DECLARE: undefined
    SHOW_OPRATION: MenuRequest
    CLOSE_OPRATION: undefined
    SHOW_EMOJI_FLOAT_PANEL: object
    CLOSE_EMOJI_FLOAT_PANEL: undefined
    SHOW_REPORT: { message: object }
    CLOSE_REPORT: undefined
  }
}
