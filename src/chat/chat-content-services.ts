import { delay, filter, pairwise, Subject, Subscription } from 'rxjs'
import { EnumBizType } from '#common/biz-types'
import { CardBizType } from '#common/link-cards'
import { CommonServices } from '../channels/common-services'
import { ownerOf, selectSubChannelInfoById } from '../channels/rooms/sub-channels'
import { followNotices } from '../im/follow-notices'
import type { SystemNotice } from '../im/im-observables'
import type { ImMessage } from '../im/im-records'
import { TimServices } from '../im/tim-services'
import { toChatListMessage } from '../messages/chat-list-message'
import { MessageServices } from '../messages/text/message-services'
import { getSingleInstance } from '../services/service-look-up'
import { StreamServices } from '../services/streams'
import { Service } from '../signin/service-base'
import { requestServices } from './chat-content-request-services'
import { chatMessageService } from './chat-message-service'
import { EditorServices, type OwnMessage } from './editor-services'
import type { MessageUpdate, UpdateKind } from './list/updates'
import { RobotService } from './robots/robot-service'
import { UnsentMessages } from './unsent-messages'

const NO_ROOM = 0
const LOTTERY_FAILED = 2
const UNTIL_WELCOMED = 300

/** Turns the chat's traffic of the open sub-channel into its list of messages. */
export class ChatContentServices extends Service {
  readonly #streams = getSingleInstance(StreamServices)
  readonly #editor = getSingleInstance(EditorServices)
  readonly #messages = getSingleInstance(MessageServices)
  readonly #unsent = getSingleInstance(UnsentMessages)
  #subscriptions: Subscription[] = []
  #room = NO_ROOM
  /** Counts the rooms that were opened. */
  #visit = 0
  #pages = 0

  get #tim() {
    return getSingleInstance(TimServices)
  }

  /** Leaves the room and forgets its messages. */
  clear(): void {
    // Members may have other names in the next room.
    if (this.#room !== NO_ROOM) getSingleInstance(CommonServices).clearUserProps()
    if (!chatMessageService.room.isReadying) this.#unsent.leave(this.#room)
    for (const subscription of this.#subscriptions) subscription.unsubscribe()
    this.#subscriptions = []
    this.#room = NO_ROOM
    this.#visit += 1
    chatMessageService.dispatchEvent({ type: 'enter' })
  }

  initSubscribe(secondChannelId: number): void {
    if (this.#room === secondChannelId) return
    if (this.#room !== NO_ROOM) this.clear()
    this.#room = secondChannelId
    this.#subscriptions = [
      ...this.#followMessages(),
      ...this.#followNotices(),
      ...this.#followGaps(),
    ]
    for (const message of this.#unsent.of(secondChannelId)) this.addOneMessageToList(message)
    this.#findRobots(secondChannelId)
  }

  /**
   * Keeps the room open as long as a page shows it. The page that goes clears it only if no other
   * shows it by then, and only its own visit: the next room may be open already.
   */
  show(secondChannelId: number, onCleared = () => {}): () => void {
    this.initSubscribe(secondChannelId)
    const visit = this.#visit
    this.#pages += 1
    return () => {
      this.#pages -= 1
      setTimeout(() => {
        if (this.#pages > 0 || this.#visit !== visit) return
        this.clear()
        onCleared()
      })
    }
  }

  /** A message that the user writes, under the id of its draft: unsent, then sent or failed. */
  addOneMessageToList(record: OwnMessage): void {
    const { successID, errorReason, errorCode } = record
    const message = { ...toChatListMessage(record), successID, errorReason, errorCode }
    chatMessageService.dispatchEvent({ type: 'own', message })
  }

  updateOneMessageInList(update: MessageUpdate, kind: UpdateKind = ''): void {
    chatMessageService.dispatchEvent({ type: 'change', kind, update })
    if (kind !== 'revoke') return
    const sequence = Number(update.sequence)
    requestServices.forgetQuoted(sequence)
    this.#streams.getStream(`REVOKE_MESSAGE_SUB-${sequence}`).next()
  }

  /** For a failed message that is sent anew. */
  delMessageData(id: string, isRecalculated = true): void {
    this.#unsent.forget(id)
    chatMessageService.dispatchEvent({ type: 'remove', id, isRecalculated })
  }

  /** Hash uids of the sub-channel's robots: their messages have rules of their own. */
  setRobots(robots: string[]): void {
    chatMessageService.dispatchEvent({ type: 'headers', rules: { robots } })
  }

  /** The room doesn't wait for them. */
  async #findRobots(secondChannelId: number): Promise<void> {
    const visit = this.#visit
    const robots = await getSingleInstance(RobotService).getChannelRobotList({ secondChannelId })
    if (robots && this.#visit === visit) this.setRobots(robots.map(({ hashUid = '' }) => hashUid))
  }

  /** Forgets in all sub-channels which messages stand under one header. */
  clearAllMsgMergeData(): void {
    chatMessageService.dispatchEvent({ type: 'headers', rules: { memo: new Map() } })
  }

  #followMessages(): Subscription[] {
    const room = this.#room
    const receive = (records: ImMessage[]) =>
      chatMessageService.dispatchEvent({ type: 'live', messages: records.map(toChatListMessage) })
    return [
      this.#tim.getObservable('rnew', room).subscribe(receive),
      this.#tim.getObservable('rsys', room).subscribe(receive),
      this.#tim.getObservable('mmsg', room).subscribe((records) => {
        for (const record of records) this.updateOneMessageInList(toChatListMessage(record))
      }),
      this.#tim.getObservable('rmgs', room).subscribe((records) => {
        for (const record of records) {
          this.updateOneMessageInList(toChatListMessage(record), 'revoke')
        }
      }),
      this.#streams.subscribe('UPDATE_SUB_CHANNEL_INFO', ({ robotMsgMergeTime }) =>
        chatMessageService.dispatchEvent({
          type: 'headers',
          rules: { robotMergeTime: Number(robotMsgMergeTime ?? 1) },
        }),
      ),
      this.#editor
        .getSubscribe()
        .pipe(filter(({ secondChannelId }) => secondChannelId === room))
        .subscribe(({ selfMessage }) => this.addOneMessageToList(selfMessage)),
      this.#messages
        .getCommonSubscribe()
        .subscribe(({ data }) => this.updateOneMessageInList(data, 'foldEnable')),
      this.#streams.subscribe('SEND_A_MESSAGE', () =>
        this.#streams.getStream('CHAT_MESSAGE_SCROLL_TO_BOTTOM').next(undefined),
      ),
    ]
  }

  /** Whenever something may have been missed, the list looks what there is. */
  #followGaps(): Subscription[] {
    const refresh = () => requestServices.refreshLatestMessageList()
    const welcomed$ = new Subject<SystemNotice>()
    const hear = (welcome: SystemNotice) => welcomed$.next(welcome)
    return [
      this.#tim.stateIM$
        .pipe(
          pairwise(),
          filter(([before, now]) => before === 0 && now === 1),
        )
        .subscribe(refresh),
      new Subscription(followNotices({ [EnumBizType.WelcomeFinished]: hear })),
      welcomed$
        .pipe(
          filter((welcome) => this.#isHere(welcome)),
          delay(UNTIL_WELCOMED),
        )
        .subscribe(refresh),
    ]
  }

  /** Rooms of other channels are shown here as well. */
  #isHere({ firstChannelId }: SystemNotice): boolean {
    const state = this.getState()
    const room = selectSubChannelInfoById(state, this.#room)
    return firstChannelId === ownerOf(room, state.common.channel.firstChannelId)
  }

  #followNotices(): Subscription[] {
    const room = this.#room
    const on = (bizType: EnumBizType, handler: (notice: SystemNotice) => void) =>
      this.#tim.getSYSObservable(bizType).subscribe((notice) => {
        if (notice.secondChannelId === room) handler(notice)
      })
    const lotteryCard = (id: unknown) =>
      chatMessageService.getIDByCard(EnumBizType.LotteryStart, 'lotteryId', id)
    return [
      on(EnumBizType.MsgEmojiNew, ({ msgSeq, emHasClick }) => {
        const cloudCustomData = JSON.stringify({ declareEmoticonStatus: 1 })
        const update = { sequence: Number(msgSeq), emojiList: emHasClick ?? [], cloudCustomData }
        this.updateOneMessageInList(update, 'emoji')
      }),
      on(EnumBizType.LotteryBeRun, ({ originMessage: _, ...payload }) =>
        this.updateOneMessageInList({ ID: lotteryCard(payload.lotteryId), payload }, 'lottery'),
      ),
      on(EnumBizType.LotteryFail, ({ lotteryId }) =>
        this.updateOneMessageInList(
          { ID: lotteryCard(lotteryId), payload: { status: LOTTERY_FAILED } },
          'lottery',
        ),
      ),
      on(EnumBizType.DriveBlackUpdate, (notice) => {
        const { schemeId, teamState, minShowGrade, maxShowGrade } = notice
        const { minWangZheStars, maxWangZheStars } = notice
        const ID = chatMessageService.getIDByCard(EnumBizType.DriveBlack, 'schemeId', schemeId)
        const limits = { minShowGrade, maxShowGrade, minWangZheStars, maxWangZheStars }
        this.updateOneMessageInList({ ID, payload: { teamState, ...limits } }, 'driveBlack')
      }),
      on(EnumBizType.CardAnalysisNotice, ({ msgSeq, card, msgMergeType }) => {
        if (!Array.isArray(card) || card.length === 0) return
        const data = card.map((entry) =>
          entry.bizType === CardBizType.roomCard ? { ...entry, isReal: true } : entry,
        )
        const update = { sequence: Number(msgSeq), card: { data }, msgMergeType }
        this.updateOneMessageInList(update, 'card')
      }),
    ]
  }
}
