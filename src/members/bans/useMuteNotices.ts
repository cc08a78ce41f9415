import { useEffect } from 'react'
import { EnumBizType } from '#common/biz-types'
import { readPlace } from '../../channels/visit/place'
import { followNotices } from '../../im/follow-notices'
import type { SystemNotice } from '../../im/im-observables'
import { InteractServices } from '../../services/dialog-bus/interact-services'
import { useService } from '../../services/service-look-up'
import type { Mute } from '../dialog-events'

/** The mute that a notice tells of, as far as it says why and for how long. */
function readMute({ muteReason, muteTime }: SystemNotice): Mute | undefined {
  return muteReason && muteTime
    ? { muteReason: String(muteReason), muteTime: String(muteTime) }
    : undefined
}

/** Asks for the dialog that tells the user of his ban, which may not be loaded yet. */
export function useMuteNotices(): void {
  const bus = useService(InteractServices)
  useEffect(
    () =>
      followNotices({
        [EnumBizType.UserIdentityModified](notice) {
          const { firstChannelId = 0 } = notice
          if (firstChannelId !== readPlace().firstChannelId || Number(notice.status) !== 1) return
          const ban = readMute(notice)
          if (ban) bus.emit('SHOW_MUTE', { ...ban, firstChannelId })
        },
        [EnumBizType.UserMutedStatusModified](notice) {
          const everywhere = readMute(notice)
          if (everywhere) bus.emit('SHOW_MUTE', everywhere)
        },
      }),
    [bus],
  )
}
