import {
  defer,
  filter,
  firstValueFrom,
  forkJoin,
  from,
  map,
  type Observable,
  of,
  race,
  timer,
} from 'rxjs'
import { change, read } from '../channels/channel-api'
import { getConversationID } from '../im/ids'
import { TimServices } from '../im/tim-services'
import { getIsDebug } from '../log/page-log'
import { type ChatListMessage, toChatListMessage } from '../messages/chat-list-message'
import { getSingleInstance } from '../services/service-look-up'
import { StreamServices } from '../services/streams'
import { Service } from '../signin/service-base'
import { keepTrying } from '../timing/keep-trying'
import { sleep } from '../timing/sleep'
import { answerIn } from '../webapi/replies'
import { chatMessageService } from './chat-message-service'
import { type Load, listOf, loadsOf } from './list/room'
import {
  type CardReply,
  cardListsOf,
  type EnrichmentKeys,
  keysOf,
  type ReactionReply,
  withCardStates,
  withReactions,
} from './page-enrichment'

type ChannelId = number | string
type Page = readonly ChatListMessage[]

interface Enrichment extends Partial<EnrichmentKeys> {
  listData: Page
  /** Hears which of them got no answer. */
  onSilence?: (keys: Partial<EnrichmentKeys>) => void
}

const OLDER = 0
const NEWER = 1
const PAGE_SIZE = 15

/** Whoever enters a room doesn't wait longer for its messages. */
const PATIENCE = 10_000
/** A page doesn't wait longer for reactions and the states of its cards. */
const ENRICHMENT_PATIENCE = 1000
const LONGEST_PAUSE = 10_000

/** Loads the history of the open sub-channel. */
export class ChatContentRequestServices extends Service {
  /** The first-level channel that the sub-channel belongs to, which need not be the visited one. */
  firstChannelId: ChannelId = 0
  secondChannelId = 0
  readonly #quoted = new Map<number, Promise<ChatListMessage | undefined>>()
  /** What the server has not told of messages in the list. */
  #gaps: Enrichment[] = []
  #endRetries: (() => void) | undefined

  get #tim() {
    return getSingleInstance(TimServices)
  }

  constructor() {
    super()
    chatMessageService.loads$.subscribe((load) => this.#load(load))
    if (getIsDebug()) Object.assign(globalThis, { requestServices: this })
  }

  updateCID(firstChannelId: ChannelId, secondChannelId: number): void {
    this.#quoted.clear()
    this.firstChannelId = firstChannelId
    this.secondChannelId = secondChannelId
  }

  /** Completes when there is nothing more to wait for: a page, a failure, or another room. */
  getLatestMessageList(): Promise<void> {
    return this.#loadLatest()
  }

  /** What a voice room shows: nothing from before this moment, in milliseconds. */
  getVoiceLatestMessageList(enterTime: number): Promise<void> {
    // Messages carry whole seconds.
    return this.#loadLatest(Math.floor(enterTime / 1000))
  }

  /** For whoever might miss something: a reader of older messages stays where he is. */
  refreshLatestMessageList(): void {
    if (!chatMessageService.room.isReadying) {
      chatMessageService.dispatchEvent({ type: 'latest', isAsked: false })
    }
  }

  getPreList(): void {
    chatMessageService.dispatchEvent({ type: 'older' })
  }

  /**
   * A voice room remembers since when it shows messages.
   * @offered
   */
  getVoicePreList(_enterTime?: number): void {
    this.getPreList()
  }

  getNextList(): void {
    chatMessageService.dispatchEvent({ type: 'newer' })
  }

  /** Leads to a message, wherever in the history it is. */
  getAssignSequenceList(sequence: ChannelId | undefined): void {
    chatMessageService.dispatchEvent({ type: 'jump', sequence: Number(sequence) })
  }

  /** "first" is the id of the first shown message, "assign" the sequence of the last jump. */
  getSequence(name: 'first' | 'assign'): string | number {
    const { rows, target } = chatMessageService.room
    return name === 'first' ? (rows[0]?.ID ?? '') : target
  }

  /** One message, or none where there is no such sequence. Nothing comes where it can't be had. */
  getMessageDataBySeq(sequence: ChannelId): Observable<ChatListMessage[]> {
    const number = Number(sequence)
    return defer(() => from(this.#hop(number, number === 1 ? NEWER : OLDER, 1))).pipe(
      filter((page) => page !== undefined),
      map((page) => page.slice(0, 1).filter((message) => message.sequence === number)),
      map((found) => {
        chatMessageService.setCacheUserInfoBySeq(found)
        return found
      }),
    )
  }

  /** Many replies may quote one message, and be drawn again and again: it is looked up once. */
  findQuoted(sequence: number): Promise<ChatListMessage | undefined> {
    const shown = chatMessageService.room.rows.find((row) => row.sequence === sequence)
    if (shown) return Promise.resolve(shown)
    const known = this.#quoted.get(sequence)
    if (known) return known
    const found = firstValueFrom(this.getMessageDataBySeq(sequence), { defaultValue: undefined })
    const quoted = found.then((messages) => {
      if (!messages) this.#quoted.delete(sequence)
      return messages?.[0]
    })
    this.#quoted.set(sequence, quoted)
    return quoted
  }

  /** For a message that has changed. */
  forgetQuoted(sequence: number): void {
    this.#quoted.delete(sequence)
  }

  /** The page with reactions and states of cards, as far as the server answers. */
  getHistoryMergeData({
    listData,
    emoSeqList = [],
    onSilence = () => {},
    ...keys
  }: Enrichment): Observable<Page> {
    const { firstChannelId, secondChannelId } = this
    const cardLists = cardListsOf(keys)
    const reactions = emoSeqList.length > 0 && {
      firstChannelId,
      secondChannelId,
      msgSeq: emoSeqList.join(','),
    }
    const cards = Object.values(cardLists).some((list) => list.length > 0) && {
      firstChannelId,
      secondChannelId,
      customMessageMapJson: JSON.stringify(cardLists),
    }
    if (listData.length === 0 || !(reactions || cards)) return of(listData)
    return forkJoin([
      reactions ? read<ReactionReply>(REACTIONS, reactions) : of(null),
      cards ? change<{ customMessageMap?: CardReply }>(CARDS, cards, null) : of(null),
    ]).pipe(
      map(([reactions, cards]) => {
        if (reactions !== null && !answerIn(reactions)) onSilence({ emoSeqList })
        if (cards !== null && !answerIn(cards)) onSilence(keys)
        const page =
          reactions?.error === 0 && reactions.data
            ? withReactions(listData, reactions.data)
            : listData
        const states = cards?.error === 0 && cards.data?.customMessageMap
        return states ? withCardStates(page, states) : page
      }),
    )
  }

  async #loadLatest(since?: number): Promise<void> {
    chatMessageService.dispatchEvent({
      type: 'latest',
      isAsked: true,
      ...(since !== undefined && { since }),
    })
    const id = chatMessageService.room.loads.latest?.id
    const ended = chatMessageService.steps$.pipe(
      filter(({ loads: { latest } }) => latest?.id !== id || latest?.attempt !== 0),
    )
    if (id !== undefined) await firstValueFrom(race(ended, timer(PATIENCE)))
  }

  async #load(load: Load): Promise<void> {
    if (load.attempt > 0) await sleep(Math.min(LONGEST_PAUSE, 500 * 2 ** load.attempt))
    const isWanted = () =>
      loadsOf(chatMessageService.room).some(
        ({ id, attempt }) => id === load.id && attempt === load.attempt,
      )
    if (!isWanted()) return
    const page = await this.#fetch(load)
    if (!isWanted()) return
    if (!page) return chatMessageService.dispatchEvent({ type: 'failed', load: load.id })

    const enriching = this.#enrich({ ...keysOf(page), listData: page })
    const enriched = await Promise.race([enriching, sleep(ENRICHMENT_PATIENCE)])
    const messages = enriched ?? page
    chatMessageService.dispatchEvent({ type: 'page', load: load.id, messages })
    if (load.kind === 'latest')
      getSingleInstance(StreamServices).getStream('LIST_READY_DONE', 1).next()
    if (!enriched) {
      chatMessageService.dispatchEvent({ type: 'enriched', page, messages: await enriching })
    }
  }

  /** What gets no answer is asked for again as long as the list shows any of these messages. */
  #enrich({ listData, ...keys }: Enrichment): Promise<Page> {
    const onSilence = (keys: Partial<EnrichmentKeys>) => {
      this.#gaps.push({ ...keys, listData })
      this.#endRetries ??= keepTrying(() => this.#fillGaps())
    }
    return firstValueFrom(this.getHistoryMergeData({ ...keys, listData, onSilence }))
  }

  async #fillGaps(): Promise<void> {
    const gaps = this.#gaps.splice(0).filter(({ listData }) => isShown(listData))
    if (gaps.length === 0) {
      this.#endRetries?.()
      this.#endRetries = undefined
    }
    await Promise.all(
      gaps.map(async (gap) => {
        const { listData: page } = gap
        const messages = await this.#enrich(gap)
        if (isShown(page)) chatMessageService.dispatchEvent({ type: 'enriched', page, messages })
      }),
    )
  }

  /** Nothing where the page can't be had. */
  async #fetch(load: Load): Promise<Page | undefined> {
    switch (load.kind) {
      case 'latest':
        return this.#fetchLatest()
      case 'older':
        return this.#hop(load.sequence, OLDER)
      case 'newer':
        return this.#hop(load.sequence, NEWER)
      case 'jump': {
        const { sequence } = load
        const [older, newer] = await Promise.all(
          sequence === 1
            ? [this.#hop(1, NEWER), this.#hop(1 + PAGE_SIZE, NEWER)]
            : [this.#hop(sequence - 1, OLDER), this.#hop(sequence, NEWER)],
        )
        return older && newer && [...older, ...newer]
      }
    }
  }

  #fetchLatest(): Promise<Page | undefined> {
    const cvtID = getConversationID(this.firstChannelId, this.secondChannelId)
    return new Promise((resolve) => {
      this.#tim.getMessageListByCIDWithLogin(
        { cvtID },
        ({ error, messageList }) => resolve(error ? undefined : messageList.map(toChatListMessage)),
        () => resolve(undefined),
      )
    })
  }

  async #hop(sequence: number, direction: number, count = PAGE_SIZE): Promise<Page | undefined> {
    const cvtID = getConversationID(this.firstChannelId, this.secondChannelId)
    const page = this.#tim.getMessageListHopping(cvtID, sequence, direction, count)
    const { error, messageList } = await firstValueFrom(page)
    return error ? undefined : messageList.map(toChatListMessage)
  }
}

/** In the room that is open now. */
function isShown(page: Page): boolean {
  const list = listOf(chatMessageService.room)
  return page.some(({ ID }) => list.some((row) => row.ID === ID || row.successID === ID))
}

const REACTIONS = 'reaction/new/declareEmoticon/userSelectList'
const CARDS = 'customMessage/batchInfo'

export const requestServices = getSingleInstance(ChatContentRequestServices)
