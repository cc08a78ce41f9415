import { pick } from 'es-toolkit'
import { isMatch } from 'es-toolkit/compat'
import { Subject } from 'rxjs'
import { channelSlice, type UserProp } from '../channels/visit/visited-channel'
import { notify } from '../components/ToastHost/notify'
import type { ChatListMessage } from '../messages/chat-list-message'
import { readBizData } from '../messages/custom-data'
import { toldNicknameOf } from '../messages/sender-name'
import { getSingleInstance } from '../services/service-look-up'
import { Service } from '../signin/service-base'
import { textOf } from '../values/foreign'
import { newLoads } from './list/loads'
import {
  emptyRoom,
  type Load,
  listOf,
  type Room,
  reachesEnd,
  reachesStart,
  ScrollStatus,
} from './list/room'
import { lastSequence } from './list/rows'
import { type RoomEvent, step } from './list/step'

/** What views draw of the open sub-channel's messages. */
export interface ChatMessageData {
  /** Oldest first. */
  messageList: readonly ChatListMessage[]
  /** Rises with every change of the list. */
  messageUpdateStatus: number
  /** What the view has to do with its scroll position; it sets it back to 0. */
  scrollStatus: ScrollStatus
  /** Until the first page has come. */
  isReadying: boolean
  isFirstPage: boolean
  isLastPage: boolean
  lastNewSeq: number
  /** Messages that came while the reader was elsewhere. */
  newNoReadNum: number
}

type Listener = (data: ChatMessageData) => void

/** Messages that wait join the list this often. */
const FLUSH_PAUSE = 100

/** Holds the list of the open sub-channel: every change is an event, and views follow the result. */
export class ChatMessageService extends Service {
  /** Pages that the list needs. */
  readonly loads$ = new Subject<Load>()
  /** After each event. */
  readonly steps$ = new Subject<Room>()
  #room = emptyRoom()
  #data = toData(this.#room)
  #flushing: ReturnType<typeof setTimeout> | undefined
  readonly #listeners = new Set<Listener>()

  get room(): Room {
    return this.#room
  }

  dispatchEvent(event: RoomEvent): void {
    const before = this.#room
    this.#room = step(before, event)
    if (this.#room === before) return
    if (this.#room.toast) notify('info', this.#room.toast)
    this.#planFlush()
    this.#publish()
    this.steps$.next(this.#room)
    for (const load of newLoads(before, this.#room)) this.loads$.next(load)
  }

  getData = (): ChatMessageData => this.#data

  subscribeUpdate = (listener: Listener): (() => void) => {
    this.#listeners.add(listener)
    return () => this.unsubscribeUpdate(listener)
  }

  subscribeSteps = (listener: () => void): (() => void) => {
    const subscription = this.steps$.subscribe(listener)
    return () => subscription.unsubscribe()
  }

  /** Without a listener, all of them go. */
  unsubscribeUpdate(listener?: Listener): void {
    if (listener) this.#listeners.delete(listener)
    else this.#listeners.clear()
  }

  /** Whether the view shows its bottom. */
  getProp(_name: 'scrollIsBottom'): boolean {
    return this.#room.reader.isAtBottom
  }

  /** @offered */
  setProp(_name: 'scrollIsBottom', isAtBottom: boolean): void {
    this.setReader({ ...this.#room.reader, isAtBottom })
  }

  /** Which rows the reader sees: nothing is taken from there. */
  setReader(place: Room['reader']): void {
    const { first, last, isAtBottom } = this.#room.reader
    const isKnown = place.first === first && place.last === last && place.isAtBottom === isAtBottom
    if (!isKnown) this.dispatchEvent({ type: 'reader', place })
  }

  goToBottom(): void {
    this.updateSingle({ key: 'newNoReadNum', value: 0 })
    this.updateSingle({ key: 'scrollStatus', value: ScrollStatus.TO_BOTTOM })
  }

  updateSingle({ key, value }: { key: 'scrollStatus' | 'newNoReadNum'; value: number }): void {
    if (this.#data[key] === value) return
    this.dispatchEvent(
      key === 'scrollStatus'
        ? { type: 'scrolled', status: value as ScrollStatus }
        : { type: 'unread', count: value },
    )
  }

  /** The user's own message as long as it is not sent. */
  getMessageInstance(id: string): ChatListMessage | undefined {
    return this.#room.unsent.find(({ message }) => message.ID === id)?.message
  }

  /** By the id under which the list shows it. */
  getMessageDataById(id: string): ChatListMessage | null {
    return this.#room.rows.find(({ ID }) => ID === id) ?? null
  }

  /**
   * Empty where the message is not shown.
   * @offered
   */
  getIDBySequence(sequence: number | string): string {
    return this.#idOf((row) => row.sequence > 0 && row.sequence === Number(sequence))
  }

  /** The same for the card whose data has this in the field. */
  getIDByCard(bizType: number, field: string, id: unknown): string {
    return this.#idOf((row) => {
      const card = readBizData(row)
      return card.bizType === bizType && textOf(card.data[field]) === String(id)
    })
  }

  /** Lets headers show the senders as their newest messages describe them. */
  setCacheUserInfoBySeq(messages: readonly ChatListMessage[]): void {
    const { cacheUserProp } = this.getState().common.channel
    const news = new Map<string, UserProp>()
    for (const message of messages) {
      const user = toUserProp(message)
      const known = news.get(user.hashUid) ?? cacheUserProp[user.hashUid]
      // Whatever is written again redraws the headers.
      const isKnown = known && isMatch(known, pick(user, ['avatar', 'nick', 'channelNickname']))
      const isNewer = user.time > (known?.time ?? 0)
      if (user.hashUid && !isKnown && isNewer) news.set(user.hashUid, user)
    }
    if (news.size > 0) this.dispatch(channelSlice.actions.updateUserProp([...news.values()]))
  }

  #idOf(isMeant: (row: ChatListMessage) => boolean): string {
    return this.#room.rows.find(isMeant)?.ID ?? ''
  }

  #planFlush() {
    if (this.#room.queue.length === 0) {
      clearTimeout(this.#flushing)
      this.#flushing = undefined
    } else {
      this.#flushing ??= setTimeout(() => {
        this.#flushing = undefined
        this.dispatchEvent({ type: 'flush' })
      }, FLUSH_PAUSE)
    }
  }

  #publish() {
    const last = this.#data
    const next = toData(this.#room, last.messageUpdateStatus)
    const isSame = Object.entries(next).every(([key, value]) => last[key as keyof Data] === value)
    if (isSame) return
    if (next.messageList !== last.messageList) {
      next.messageUpdateStatus += 1
      const known = new Set(last.messageList)
      this.setCacheUserInfoBySeq(next.messageList.filter((message) => !known.has(message)))
    }
    this.#data = next
    for (const listener of this.#listeners) listener(next)
  }
}

type Data = ChatMessageData

function toData(room: Room, messageUpdateStatus = 0): ChatMessageData {
  return {
    messageList: room.rows,
    messageUpdateStatus,
    scrollStatus: room.scrollStatus,
    isReadying: room.isReadying,
    isFirstPage: reachesStart(room),
    isLastPage: reachesEnd(room),
    lastNewSeq: lastSequence(listOf(room)),
    newNoReadNum: room.unread,
  }
}

function toUserProp(message: ChatListMessage) {
  const { from: hashUid, avatar, nick, sequence, time } = message
  const channelNickname = toldNicknameOf(message)
  return {
    hashUid,
    avatar,
    nick,
    sequence,
    time,
    ...(channelNickname !== undefined && { channelNickname }),
  }
}

export const chatMessageService = getSingleInstance(ChatMessageService)
