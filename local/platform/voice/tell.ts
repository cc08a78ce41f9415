import type { EnumBizType } from '#common/biz-types'
import type { Platform } from '../hosts'
import type { SubChannel } from '../state'

const about = ({ id, firstChannelId }: SubChannel, notice: object) => ({
  firstChannelId,
  secondChannelId: id,
  time: Date.now(),
  ...notice,
})

/** What happens in a voice room, for everybody who may look at it. */
export const tellRoom = (
  { chat }: Platform,
  room: SubChannel,
  bizType: EnumBizType,
  notice: object,
): void => chat.notifyRoom(room.id, bizType, about(room, notice))

/** The same for one person alone. */
export const tellPerson = (
  { chat }: Platform,
  room: SubChannel,
  uid: number,
  bizType: EnumBizType,
  notice: object,
): void => chat.notify({ uid }, bizType, about(room, notice))
