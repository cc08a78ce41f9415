import { Subject } from 'rxjs'
import type { EnumBizType } from '#common/biz-types'
import { LatestStream } from '../services/latest-stream'
import type { ImMessage, ImTopic } from './im-records'
import type { ENUM_RX_TYPE, ENUM_TOPIC_TYPE } from './im-streams'

type ChannelId = number | string

/** What the streams carry that belong to no sub-channel. */
interface ChannelStreams {
  TOPIC_LIST_ADD: unknown
  TOPIC_LIST_DEL: { groupID: string; topicIDList: string[] }
  TOPIC_LIST_UPDATED: ImTopic[]
  /** First-level channels whose sub-channels are about to be fetched. */
  TIM_GROUP_UPDATE: number[]
  /** A page of joined first-level channels. */
  FIRST_CHANNEL_LIST_UPDATED: { id: ChannelId }[]
  /** First-level channels whose unread messages have to be counted again. */
  CHANNEL_MESSAGE_COUNT: number[]
  TOPIC_NOTIFY_SWITCH_STATE: { firstChannelId: number }
}

/**
 * The data of a system notice. Beside these, each kind has fields of its own; that of a group also has
 * the message by which it came.
 */
export interface SystemNotice {
  firstChannelId?: number
  secondChannelId?: number
  originMessage?: ImMessage
  // biome-ignore lint/suspicious/noExplicitAny: the platform's own, and each reader checks its kind's
  [field: string]: any
}

/** The streams by which the page hears of the chat. They live as long as the page. */
export class ImObservables {
  readonly #streams = new Map<string, Subject<unknown>>()
  readonly #notices = new Map<number, LatestStream<SystemNotice>>()

  getAny<Name extends ENUM_TOPIC_TYPE>(name: Name): Subject<ChannelStreams[Name]> {
    return this.#get(name) as Subject<ChannelStreams[Name]>
  }

  /** Without a sub-channel this is the stream of that kind for all of them. */
  get(kind: ENUM_RX_TYPE, sid: ChannelId = 0): Subject<ImMessage[]> {
    return this.#get(`${kind} ${Number(sid)}`) as Subject<ImMessage[]>
  }

  getNotices(bizType: EnumBizType | number): LatestStream<SystemNotice> {
    const stream = this.#notices.get(bizType) ?? new LatestStream()
    this.#notices.set(bizType, stream)
    return stream
  }

  /** What one user was told is no news for the next. */
  forgetNotices(): void {
    for (const stream of this.#notices.values()) stream.forget()
  }

  #get(name: string): Subject<unknown> {
    const stream = this.#streams.get(name) ?? new Subject()
    this.#streams.set(name, stream)
    return stream
  }
}
