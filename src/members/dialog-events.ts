import type {} from '../services/dialog-bus/events'

export interface Mute {
  muteReason: string
  muteTime: string
  /** That of a ban in one channel; without it the user is muted everywhere. */
  firstChannelId?: number
}

declare module '../services/dialog-bus/events' {
  interface InteractEvents {
    SHOW_MUTE: Mute
  }
}
