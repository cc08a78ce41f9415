import { mapValues } from 'es-toolkit'
import type { EnumBizType } from '#common/biz-types'
import { followNotices } from '../im/follow-notices'
import type { SystemNotice } from '../im/im-observables'
import { NoticeOrder } from './notice-order'
import type { SentPerson } from './sent-person'

export interface VoiceNotice extends SystemNotice {
  time?: number | string
  voiceUserInfo?: {
    total?: number
    /** Those that a row can show. */
    lastUserInfos?: SentPerson[]
    /** Who came, or was changed. */
    userInfo?: SentPerson
    /** Who left. */
    uid?: number | string
  }
}
type Handlers = Partial<Record<EnumBizType, (notice: VoiceNotice) => void>>

/** Notices name the channel that owns the room: another than the open one where it is linked in. */
export const isOfRoom = ({ secondChannelId }: SystemNotice, room: number): boolean =>
  Boolean(secondChannelId) && secondChannelId === room

/** Hears of what happens in voice rooms, in the order in which it happened. */
export function followRoomNotices(
  isWanted: (notice: VoiceNotice) => boolean,
  handlers: Handlers,
): () => void {
  const order = new NoticeOrder()
  return followNotices(
    mapValues(handlers, (handle, type) => (notice: VoiceNotice) => {
      if (isWanted(notice) && order.accepts(notice, Number(type))) handle?.(notice)
    }),
  )
}
