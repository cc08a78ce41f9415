import { ownerOf, selectSubChannelInfoById } from '../../channels/rooms/sub-channels'
import { readPlace } from '../../channels/visit/place'
import { notify } from '../../components/ToastHost/notify'
import { MSG_TYPE } from '../../im/element-numbers'
import type { ImMessage } from '../../im/im-records'
import { TimServices } from '../../im/tim-services'
import { toChatListMessage } from '../../messages/chat-list-message'
import { describeSender } from '../../messages/sender'
import { MessageServices } from '../../messages/text/message-services'
import { getSingleInstance } from '../../services/service-look-up'
import { LoginService } from '../../signin/login-service'
import { selectLoginUser } from '../../signin/my-user-info'
import { Service } from '../../signin/service-base'
import { parseJson } from '../../text/json'
import { sleep } from '../../timing/sleep'
import { EditorServices, type OwnMessage } from '../editor-services'
import { UnsentMessages } from '../unsent-messages'
import { auditMedia } from './audit-media'

export interface ChatMessage {
  type: MSG_TYPE
  payload: { text?: string; atUserList?: string[] } & Record<string, unknown>
  customData: object
}

export interface Room {
  firstChannelId: number
  secondChannelId: number
}

const SENSITIVE = 80001
const TOO_OFTEN = 10140
/** Their words are for the user. */
const EXPLAINED = [10101, 10102, 10137]

/** Whoever sends a picture sees nothing of it until the chat is ready. */
const PATIENCE = 3000
/** Long enough for the list to show the message first. */
const UNTIL_SENT = 200

/** The one way by which the user's messages leave the chat. */
export class MessageSender extends Service {
  readonly #editor = getSingleInstance(EditorServices)
  readonly #messages = getSingleInstance(MessageServices)
  readonly #tim = getSingleInstance(TimServices)
  readonly #unsent = getSingleInstance(UnsentMessages)
  /** Pictures and videos leave one after another, so that all see them in the order of their choice. */
  #lastFile: Promise<unknown> = Promise.resolve()

  /** Until then the chat can't make messages. */
  whenReady = (room: Room): Promise<unknown> => this.#tim.whenAnswered(this.#channelOf(room))

  /**
   * The message is in the list as soon as the chat is ready, and what becomes of it follows there.
   * Gives whether it was sent.
   */
  async send(
    { type, payload, customData }: ChatMessage,
    room: Room,
    sender = describeSender(this.getState()),
  ): Promise<boolean> {
    const { firstChannelId, secondChannelId } = room
    const publish = (selfMessage: OwnMessage, firstSend = false) => {
      if (selfMessage.status !== 'success') this.#unsent.keep({ selfMessage, secondChannelId })
      this.#editor.setSelfMessage(selfMessage, { firstSend, secondChannelId })
    }
    const writer = this.currentUid
    const ready = this.whenReady(room).then(() => true)
    // A card waits as long as it takes: what it announces exists already.
    const isReady = await (type === MSG_TYPE.TIMCustomElem
      ? ready
      : Promise.race([ready, sleep(PATIENCE)]))
    if (!isReady) notify('error', '网络异常，请稍后再试')
    if (!isReady || writer !== this.currentUid) return false
    this.#messages.beforeSendDot(payload)
    const data = { ...customData, ...sender }
    const { isOwner } = selectLoginUser(this.getState()).userSubChannelInfo
    const message: ImMessage = this.#tim.createMsg({
      type,
      payload,
      fId: this.#channelOf(room),
      sId: secondChannelId,
      // Cards say themselves that they join no other message.
      customData:
        type === MSG_TYPE.TIMCustomElem
          ? data
          : this.#messages.calcMsgMergeTypeLocal(type, payload, data),
      onProgress: (done) => this.#editor.updateProgress({ [draft.ID]: done * 100 }),
    })
    // The record itself changes while it is sent.
    const draft = toChatListMessage(message)
    const isHere = () => readPlace().secondChannelId === secondChannelId
    publish(draft, type !== MSG_TYPE.TIMImageElem && isHere())

    const delivery = sleep(UNTIL_SENT).then(() => this.#deliver(type, message))
    getSingleInstance(LoginService).finishBeforeLogout(delivery)
    const { code = 0, message: answer } = await delivery
    this.#editor.endProgress(draft.ID)
    if (isOwner && typeof answer !== 'string') {
      this.#editor.anchorSpeakDot(firstChannelId, secondChannelId).subscribe({ error: () => {} })
    }
    if (typeof answer !== 'string') auditMedia(firstChannelId, secondChannelId, answer)
    // He has signed out.
    if (!this.#unsent.forget(draft.ID)) return false
    const isOpen = isHere()
    if (typeof answer === 'string') {
      if (isOpen && code === TOO_OFTEN) notify('error', '发送过于频繁')
      const failure = { errorReason: toReason(code, answer), errorCode: code }
      publish({ ...draft, ...failure, status: 'fail' })
      return false
    }
    publish({ ...toChatListMessage(answer), ID: draft.ID, successID: String(answer.ID) })
    const result = parseJson(answer.resultData)
    if (isOpen && result) this.#editor.updateSlowMode(result)
    return true
  }

  /** Rooms of other channels are shown here as well. */
  #channelOf({ firstChannelId, secondChannelId }: Room): number {
    return ownerOf(selectSubChannelInfoById(this.getState(), secondChannelId), firstChannelId)
  }

  #deliver(type: MSG_TYPE, message: ImMessage) {
    const deliver = () => this.#tim.sendMsg(message)
    if (type !== MSG_TYPE.TIMImageElem && type !== MSG_TYPE.TIMVideoFileElem) return deliver()
    const sent = this.#lastFile.then(deliver)
    this.#lastFile = sent.catch(() => {})
    return sent
  }
}

function toReason(code: number, words: string): string {
  if (code === SENSITIVE) return '您的发言存在敏感内容'
  return (EXPLAINED.includes(code) && words) || '发送失败'
}
