import { randomInt } from 'node:crypto'
import { without } from 'es-toolkit'
import type { BaseInfo } from '#common/voice/signalling/schema.js'
import { BAD_REQUEST, Refusal } from '../envelope'
import type { State, SubChannel } from '../state'
import { giveSeats, isTeam, removeSeat, whyNotToSpeak } from './seats'

/**
 * Milliseconds until somebody counts as gone who can't be reached, or gives no sign of life. Clients
 * try a broken line every 2 s: whoever was away for 10 s is back within 12.
 */
const UNREACHABLE = 13_000
const SILENT = 45_000
/** Nobody guesses the id of somebody else's visit, nor does one come back after a restart. */
const LARGEST_ID = 2 ** 47

/** What others learn of somebody's visit: whoever knows all of it could end it in his name. */
export const introduce = ({ info }: Stay) => ({
  user_id: info.user_id,
  room_id: info.room_id,
  app_id: info.app_id,
  biz_type: info.biz_type,
})

/** One visit to a room: a user who comes back has another one. */
export interface Stay {
  readonly id: number
  /** Who came where, and by which client. */
  readonly info: BaseInfo
  isMuted: boolean
  /** His speaker is off, which others see. */
  isDeaf?: boolean
  /** Who would like him to speak. */
  invitedBy?: number
}

interface Ends {
  unreachable?: NodeJS.Timeout
  silent?: NodeJS.Timeout
}

interface Listener {
  hasCome?(stay: Stay): void
  hasGone?(stay: Stay): void
  /** His microphone was opened or closed. */
  hasSwitched?(stay: Stay): void
}

/**
 * Who is in which voice room: those who have been sitting there since the first day, without sound,
 * and whoever is connected. The latter aren't saved, so that a restart leaves nobody behind.
 */
export class VoiceRooms {
  /** By user: nobody is in two rooms. */
  #stays = new Map<number, Stay>()
  #ends = new WeakMap<Stay, Ends>()
  #listeners: Listener[] = []

  constructor(private state: State) {}

  listen(listener: Listener): void {
    this.#listeners.push(listener)
  }

  /** In the order of their coming. */
  peopleIn({ id, seatedUids = [] }: SubChannel): number[] {
    return [...seatedUids, ...this.staysIn(id).map(({ info }) => info.user_id)]
  }

  mustBeIn(room: SubChannel, uid: number): void {
    if (!this.peopleIn(room).includes(uid)) throw new Refusal(BAD_REQUEST, '该用户不在语音子频道中')
  }

  staysIn(subChannelId: number): Stay[] {
    return [...this.#stays.values()].filter(({ info }) => info.room_id === subChannelId)
  }

  roomOf(uid: number): SubChannel | undefined {
    const { subChannels } = this.state
    const stay = this.#stays.get(uid)
    if (stay) return subChannels[stay.info.room_id]
    return Object.values(subChannels).find(({ seatedUids }) => seatedUids?.includes(uid))
  }

  stayOf(uid: number): Stay | undefined {
    return this.#stays.get(uid)
  }

  /** The visit that a client speaks of. It knows the id once its join is answered. */
  find(info: BaseInfo | undefined): Stay | undefined {
    const stay = info && this.#stays.get(info.user_id)
    if (!stay) return undefined
    const isMeant = info.session_id
      ? info.session_id === stay.id
      : String(info.user_session_id) === String(stay.info.user_session_id)
    return isMeant ? stay : undefined
  }

  /** The user has left wherever else he was before. */
  enter(info: BaseInfo, isMuted: boolean): Stay {
    const earlier = this.#stays.get(info.user_id)
    if (earlier) this.leave(earlier)
    for (const room of Object.values(this.state.subChannels)) {
      if (!room.seatedUids?.includes(info.user_id)) continue
      if (room.id === info.room_id) this.#standUp(room, info.user_id)
      else this.showOut(room, info.user_id)
    }
    const room = this.state.subChannels[info.room_id]
    if (room && isTeam(room)) removeSeat(room, info.user_id)
    const stay = { id: randomInt(1, LARGEST_ID), info, isMuted }
    if (room && whyNotToSpeak(room, info.user_id)) stay.isMuted = true
    this.#stays.set(info.user_id, stay)
    this.#ends.set(stay, {})
    this.keepAlive(stay)
    this.setReachable(stay, false)
    for (const listener of this.#listeners) listener.hasCome?.(stay)
    return stay
  }

  keepAlive(stay: Stay): void {
    this.#endLater(stay, 'silent', SILENT)
  }

  setReachable(stay: Stay, isReachable: boolean): void {
    if (isReachable) clearTimeout(this.#ends.get(stay)?.unreachable)
    else this.#endLater(stay, 'unreachable', UNREACHABLE)
  }

  leave(stay: Stay): void {
    const ends = this.#ends.get(stay)
    if (!ends) return
    clearTimeout(ends.silent)
    clearTimeout(ends.unreachable)
    this.#ends.delete(stay)
    this.#stays.delete(stay.info.user_id)
    const room = this.state.subChannels[stay.info.room_id]
    if (room) giveSeats(room, [stay.info.user_id])
    for (const listener of this.#listeners) listener.hasGone?.(stay)
  }

  /** Gives 0, or why somebody may not speak. */
  switchMicrophone(stay: Stay, isMuted: boolean): number {
    const { room_id, user_id } = stay.info
    const room = this.state.subChannels[room_id]
    const refusal = !isMuted && room ? whyNotToSpeak(room, user_id) : 0
    if (refusal) return refusal
    stay.isMuted = isMuted
    for (const listener of this.#listeners) listener.hasSwitched?.(stay)
    return 0
  }

  /** Closes the microphones of those who may not speak any more, whatever their clients do. */
  silence(room: SubChannel): void {
    for (const stay of this.staysIn(room.id)) {
      if (!stay.isMuted && whyNotToSpeak(room, stay.info.user_id)) this.switchMicrophone(stay, true)
    }
  }

  clear(): void {
    for (const stay of [...this.#stays.values()]) this.leave(stay)
  }

  /** Also of those who sit there without a connection. */
  showOut(room: SubChannel, uid: number): void {
    const stay = this.#stays.get(uid)
    if (stay) this.leave(stay)
    else {
      this.#standUp(room, uid)
      const info = { user_id: uid, room_id: room.id } as BaseInfo
      for (const listener of this.#listeners) listener.hasGone?.({ id: 0, info, isMuted: true })
    }
  }

  #standUp(room: SubChannel, uid: number): void {
    room.seatedUids = without(room.seatedUids ?? [], uid)
    giveSeats(room, [uid])
  }

  #endLater(stay: Stay, reason: keyof Ends, delay: number): void {
    const ends = this.#ends.get(stay)
    if (!ends) return
    clearTimeout(ends[reason])
    ends[reason] = setTimeout(() => this.leave(stay), delay).unref()
  }
}
