/*
 * Creates, sends, finds and revokes messages, fetches history and marks topics as read. A message
 * is first built locally under a random id, and the platform hears of it only through SendMessage.
 * Requests go over the session's line and messages come back as native records. Sending, revoking
 * and marking as read also update the session's topics from the platform's answer.
 */
import type {
  HistoryRequest,
  ImMessage,
  ImMessageListener,
  ImMessageManager,
  ReturnedMessageId,
} from '#common/engines/im'
import { ZVIMMessageGetType } from '#common/engines/im'
import {
  type NativeElement,
  type NativeIMMessage,
  type SendResult,
  ZVIMElemType,
} from '#common/engines/im-records'
import { toNativeMessage } from '#common/im/native-records'
import { toBytes } from '#common/im/utf8'
import { OutgoingMessage } from './outgoing-message'
import type { Session } from './session'

export class MessageManager implements ImMessageManager {
  constructor(private session: Session) {}

  AddAdvancedMsgListener(listener: ImMessageListener): void {
    // Goes into the same record that events are told from, so this one listener hears live
    // messages and history pages. A second one replaces it.
    this.session.listeners.message = listener
  }

  async GetHistoryMessageList(request: HistoryRequest): Promise<NativeIMMessage[]> {
    const { getType, lastMsgSeq, count, groupID: topicId } = request
    const isNewer = getType === ZVIMMessageGetType.ZVIM_GET_CLOUD_NEWER_MSG
    // Without lastMsgSeq there is no starting point, and the direction isn't sent either. With 42n
    // and the "newer" type this becomes { sequence: 42, isNewer: true }; any other type gives
    // isNewer false.
    const from = lastMsgSeq === undefined ? undefined : { sequence: Number(lastMsgSeq), isNewer }
    // Spreading undefined adds nothing, so the request has no `from` key at all when there is no
    // starting point.
    const page = await this.session.line.ask('history', { topicId, count, ...(from && { from }) })
    const messages = page.map(toNativeMessage)
    // The listener is told before the caller's promise resolves, and both get the same array. An
    // empty page is told too.
    this.session.listeners.message?.OnRecvHistoryMessage(messages)
    return messages
  }

  async FindMessages(ids: string[]): Promise<NativeIMMessage[]> {
    const messages = await this.session.line.ask('find', ids)
    return messages.map(toNativeMessage)
  }

  async RevokeMessage({ msgID }: NativeIMMessage): Promise<NativeIMMessage> {
    // Only the id of the host's record is used; what is stored and returned is the platform's
    // version of the message.
    const message = await this.session.line.ask('revoke', String(msgID))
    this.session.topics.replace(message)
    return toNativeMessage(message)
  }

  async ActiveTopic(_groupID: string, topicID: string): Promise<void> {
    // The session remembers a single open topic, so this takes the place of any topic opened
    // before.
    this.session.openTopic(topicID)
  }

  async DeactiveTopic(_groupID: string, topicID: string): Promise<void> {
    this.session.closeTopic(topicID)
  }

  /** Messages that arrive after this call stay unread, even where the platform hears of it later. */
  async MarkGroupMessageAsRead(id: string): Promise<void> {
    const { line, topics } = this.session
    for (const topic of await line.ask('markRead', { id, position: line.position ?? 0 })) {
      // Has to be read before `put` takes in the new description. A topic that isn't known yet
      // gives undefined, which is not 0, so it counts as changed and is reported.
      const hadUnread = topics.get(topic.id)?.unread.count !== 0
      topics.put([topic])
      // A topic whose count was 0 already is stored without telling the host.
      if (hadUnread) this.session.reportTopic(topic)
    }
  }

  CreateTextMessage(text: string): ImMessage {
    // A plain text is a text that mentions nobody, so both kinds are built in one place.
    return this.CreateTextAtMessage(text, [])
  }

  CreateTextAtMessage(text: string, atUserList: string[]): ImMessage {
    return this.#create({ elemType: ZVIMElemType.ZVIM_ELEM_TYPE_TEXT, text }, atUserList)
  }

  CreateFaceMessage(index: number, data: Uint8Array): ImMessage {
    return this.#create({ elemType: ZVIMElemType.ZVIM_ELEM_TYPE_FACE, index, data })
  }

  CreateImageMessage(path: string): ImMessage {
    return this.#create({ elemType: ZVIMElemType.ZVIM_ELEM_TYPE_IMAGE, path, imageList: [] })
  }

  CreateVideoMessage(
    videoPath: string,
    videoType: string,
    duration: number,
    snapshotPath: string,
  ): ImMessage {
    // The files behind the paths are not opened here, so sizes and dimensions start at 0 whatever
    // the files hold.
    return this.#create({
      elemType: ZVIMElemType.ZVIM_ELEM_TYPE_VIDEO,
      videoPath,
      snapshotPath,
      videoUUID: '',
      videoID: '',
      videoSize: 0n,
      videoType,
      duration,
      snapshotUUID: '',
      snapshotSize: 0n,
      snapshotWidth: 0,
      snapshotHeight: 0,
      videoUrl: '',
      snapshotUrl: '',
      videoList: [],
    })
  }

  /**
   * `data` has a default although `desc` follows it, so a caller without data has to pass
   * undefined in its place.
   */
  CreateCustomMessageFull(
    msgType: string,
    data: Uint8Array = toBytes(''),
    desc: string,
    extension: Uint8Array = toBytes(''),
  ): ImMessage {
    return this.#create({
      elemType: ZVIMElemType.ZVIM_ELEM_TYPE_CUSTOM,
      msgType,
      data,
      desc,
      extension,
    })
  }

  /** Nobody sees a message before its content is complete: this only names it. */
  async PreSendMessage(
    message: ImMessage,
    _receiver: string,
    _topicID: string,
    returnMsgId: ReturnedMessageId | undefined,
  ): Promise<string> {
    const id = String(message.ToNormalIMMessage().msgID)
    // Nothing is awaited before this, so the caller can read retVal as soon as the call returns,
    // without waiting for the promise.
    if (returnMsgId) returnMsgId.retVal = id
    return id
  }

  async SendMessage(
    message: ImMessage,
    receiver: string,
    topicID: string,
    priority: number,
    _onlineUserOnly: boolean,
    _offlinePushInfo: object,
    returnMsgId: ReturnedMessageId | undefined,
  ): Promise<SendResult> {
    // Called for its effect on returnMsgId, which is filled in before the request goes out; the
    // returned id isn't needed here.
    await this.PreSendMessage(message, receiver, topicID, returnMsgId)
    const { line, reader, topics } = this.session
    // The message has to come from one of the Create methods above: draftFor belongs to
    // OutgoingMessage, not to the ImMessage interface.
    const draft = (message as OutgoingMessage).draftFor(topicID, priority)
    const sent = await line.ask('send', draft)
    topics.add(sent.message, reader)
    const customResult = sent.result ? toBytes(sent.result) : undefined
    // customResult appears as a key only where the platform sent a result.
    return { msg: toNativeMessage(sent.message), ...(customResult && { customResult }) }
  }

  #create(element: NativeElement, atUserList?: string[]): ImMessage {
    // Time and sender are fixed when the message is created, not when it is sent. The time is the
    // plugin's, not this machine's clock read directly.
    const { plugin, reader } = this.session
    return new OutgoingMessage(element, plugin.GetUnixTimeMS(), reader, atUserList)
  }
}
