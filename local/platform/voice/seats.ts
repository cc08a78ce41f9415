import { without } from 'es-toolkit'
import { JoinMode } from '#common/ipc/voice'
import type { SubChannel } from '../state'

/** How the voice service refuses a microphone, which clients explain by themselves. */
const MUTED = 10007
const WITHOUT_SEAT = 10008
const ALL_MUTED = 10017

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

/** 0 for those who may speak. */
export function whyNotToSpeak(room: SubChannel, uid: number): number {
  if (room.isMuted) return ALL_MUTED
  if (room.mutedUids?.includes(uid)) return MUTED
  return hasSeat(room, uid) ? 0 : WITHOUT_SEAT
}
