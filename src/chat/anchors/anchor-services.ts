import type { Subscription } from 'rxjs'
import { type MessageHint, myMessageHintSlice } from '../../channels/rooms/my-message-hints'
import { lotterySeqIsShowed, lotterySeqSetCache } from '../../channels/rooms/shown-lotteries'
import { SubChannelListServices } from '../../channels/rooms/sub-channel-list-services'
import type { ImTopic } from '../../im/im-records'
import { TimServices } from '../../im/tim-services'
import { getSingleInstance } from '../../services/service-look-up'
import { StreamServices } from '../../services/streams'
import { Service } from '../../signin/service-base'
import { requestServices } from '../chat-content-request-services'
import { chatMessageService } from '../chat-message-service'
import { getSequenceTarget } from '../message-elements'
import { roomReader } from '../room-history'
import { whenInView } from './in-view'

/** What the user is led to: the first message that was new, a mention of him, a running lottery. */
export type Anchor = 'history' | 'atMe' | 'lottery'

const CLEARED: Record<Anchor, Partial<MessageHint>> = {
  history: { historyMessageSeq: 0, historyNoReadNum: 0 },
  atMe: { atMeMessageSeq: 0 },
  lottery: { lotteryMessageSeq: 0 },
}
const ANCHORS = Object.keys(CLEARED) as Anchor[]

/** Whoever only passes through has read nothing. */
const UNTIL_READ = 100
/** As long as the list may take to a message, no other is jumped to. */
const JUMP_TIME = 1000

const { actions } = myMessageHintSlice

export const sequenceOf = (hint: MessageHint | undefined, anchor: Anchor): number =>
  hint?.[`${anchor}MessageSeq`] ?? 0

/** Remembers what the user has missed in the open room until he has seen it. */
export class AnchorServices extends Service {
  #jump: ReturnType<typeof setTimeout> | undefined
  #markRead = () => {}
  #seenMentions = new Set<number>()
  #lotteryWasShown = false

  /** What waits in the room is looked up before the room counts as read. */
  visit(secondChannelId: number): () => void {
    const markRead = roomReader()
    const owner = requestServices.firstChannelId
    const id = secondChannelId
    let subscriptions: Subscription[] = []
    let isOver = false
    this.#markRead = markRead
    this.#seenMentions = new Set()
    this.#lotteryWasShown = false

    const begin = async () => {
      const topic = await getSingleInstance(TimServices).getTopic(owner, id)
      if (isOver) return
      this.dispatch(actions.initMyMsgHint(id))
      subscriptions = [
        getSingleInstance(StreamServices).subscribe('AT_ME_SUB_CHANNEL_LIST', (mentions) =>
          this.#addMention(id, mentions),
        ),
      ]
      if (topic) this.#addUnread(id, topic)
      markRead()
      getSingleInstance(SubChannelListServices).clearSubChannelUnreadCountStatus(id)
    }
    const timer = setTimeout(begin, UNTIL_READ)
    return () => {
      isOver = true
      clearTimeout(timer)
      if (subscriptions.length === 0) return
      for (const subscription of subscriptions) subscription.unsubscribe()
      // Whoever leaves has seen what came while he was there.
      if (this.#isSeen()) markRead()
      this.dispatch(actions.clearAllHintByID(id))
      this.dispatch(actions.endMyMsgHint(id))
    }
  }

  /** Each lottery is shown once, also over restarts, and one in a visit. */
  showLottery(id: number, sequence: number | string): void {
    if (this.#lotteryWasShown || lotterySeqIsShowed(id, sequence)) return
    this.#lotteryWasShown = true
    this.#update(id, { lotteryMessageSeq: Number(sequence) })
    lotterySeqSetCache(id, sequence)
  }

  /** Nobody is led to what he sees. Followed anew whenever the list has changed. */
  followSeen(id: number): () => void {
    const hint = this.#hintOf(id)
    const ends = ANCHORS.map((anchor) => {
      const sequence = sequenceOf(hint, anchor)
      const row = sequence > 0 && getSequenceTarget(sequence)
      return row && whenInView(row, () => this.#clearSeen(id, anchor, sequence))
    })
    return () => {
      for (const end of ends) if (end) end()
    }
  }

  /** Answers whether the list goes there: on its way to another message it doesn't. */
  jumpTo(id: number, anchor: Anchor): boolean {
    const sequence = sequenceOf(this.#hintOf(id), anchor)
    const clear = () => {
      // A jump that fails leads nobody there.
      if (chatMessageService.room.target === sequence) this.#update(id, CLEARED[anchor])
    }
    if (!sequence || !this.#lock(clear)) return false
    requestServices.getAssignSequenceList(sequence)
    return true
  }

  /** The same for the newest message. */
  jumpToNewest(): boolean {
    if (this.#jump) return false
    getSingleInstance(StreamServices).getStream('CHAT_MESSAGE_SCROLL_TO_BOTTOM').next(undefined)
    return true
  }

  #lock(onEnd: () => void): boolean {
    if (this.#jump) return false
    this.#jump = setTimeout(() => {
      this.#jump = undefined
      onEnd()
    }, JUMP_TIME)
    return true
  }

  #addUnread(id: number, topic: ImTopic) {
    const { nextMessageSeq = 0, unreadCount, groupAtInfoList } = topic
    this.dispatch(actions.setMyHistorySeq({ secondChannelID: id, nextMessageSeq, unreadCount }))
    this.#addMention(id, groupAtInfoList)
  }

  #addMention(id: number, mentions: readonly unknown[]) {
    const sequences = mentions.map((each) =>
      Number((each as { messageSequence?: number | null } | null)?.messageSequence),
    )
    const unseen = sequences.find((sequence) => sequence > 0 && !this.#seenMentions.has(sequence))
    if (unseen) this.#update(id, { atMeMessageSeq: unseen })
  }

  #clearSeen(id: number, anchor: Anchor, sequence: number) {
    this.#update(id, CLEARED[anchor])
    if (anchor !== 'atMe') return
    this.#seenMentions.add(sequence)
    if (this.#isSeen()) this.#markRead()
  }

  #isSeen = () => this.getState().common.titleBar.isWindowSeen

  #hintOf = (id: number): MessageHint | undefined => this.getState().user.myMessageHint.entities[id]

  #update(id: number, changes: Partial<MessageHint>) {
    this.dispatch(actions.upsertMyMesssageHint({ id, ...changes }))
  }
}
