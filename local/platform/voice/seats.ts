import { without } from 'es-toolkit'
import { JoinMode } from '#common/ipc/voice'
import { NOT_ALLOWED, Refusal } from '../envelope'
import type { SubChannel } from '../state'

export const isTeam = ({ voiceMode }: SubChannel) => voiceMode === JoinMode.GROUP_MODE

/** In free mode everybody has one. */
export const hasSeat = ({ listenerUids = [] }: SubChannel, uid: number) =>
  !listenerUids.includes(uid)

export function giveSeats(room: SubChannel, uids: readonly number[]): void {
  room.listenerUids = without(room.listenerUids ?? [], ...uids)
  room.applicantUids = without(room.applicantUids ?? [], ...uids)
}

export function removeSeat(room: SubChannel, uid: number): void {
  giveSeats(room, [uid])
  room.listenerUids?.push(uid)
}

/** Nothing for those who may speak. */
export function whyNotToSpeak(room: SubChannel, uid: number): Refusal | undefined {
  if (room.isMuted) return new Refusal(NOT_ALLOWED, '管理员已开启全员闭麦，暂无法说话')
  if (room.mutedUids?.includes(uid)) return new Refusal(NOT_ALLOWED, '你已被管理员闭麦')
  return hasSeat(room, uid) ? undefined : new Refusal(NOT_ALLOWED, '当前模式需申请上麦才可说话哦')
}
