import type { EngineFailure } from '#common/engines/im'
import { type NativeElement, ZVIMElemType, ZVIMMessagePriority } from '#common/engines/im-records'
import { OUT_EVENT } from '#common/im/events'
import { Line, type LineListener } from '#common/im/line'
import { toNativeGroup, toNativeMessage, toPlain } from '#common/im/native-records'
import { toNativeTopic } from '#common/im/native-topic'
import type { ChatEvent, ChatTopic, Draft, SignInEnd } from '#common/im/protocol'
import { Topics } from '#common/im/topics'
import { TYPES } from '#common/im/types'
import { toBytes } from '#common/im/utf8'
import { KIDOUTTYPES, MSGTYPES } from '#common/ipc/im'
import { CustomElement } from './elements/custom-element'
import { FaceElement } from './elements/face-element'
import { ImageElement } from './elements/image-element'
import { VideoElement } from './elements/video-element'
import { historyPage, NEWER, nextSequence, OLDER } from './history'
import { MessageClient } from './message-client'
import { isMyGroup, myIdentityGroups } from './my-identity-groups'
import { CreateMessageModule } from './records/create-message-module'
import { toGroup } from './records/group'
import { fromTopicMessage } from './records/message-cpp-back'
import type { MessageJsSdk } from './records/message-js-sdk'
import { toReceivedMessages } from './records/received-message'
import { toTopic } from './records/topic'
import { toSendFailure } from './send-failure'
import { getGroupIDByTopicID, getIDByConversationID } from './topic-ids'
import { UploadModule } from './upload-module'

interface Page {
  conversationID: string
  count: number
}
type Latest = Page & { nextReqMessageID?: number | string | undefined }
type Hopping = Page & { sequence: number; direction: number }

/** As the service's own client gives it. */
interface WebEvent {
  name: string
  data: unknown
}

/**
 * Stands in for the IM service's web client where a local platform takes the place of the service: the
 * same calls, records and events, over a line of the page's own.
 */
export class WebChat extends MessageClient<Record<string, WebEvent>> implements LineListener {
  protected factory = new CreateMessageModule('')
  #uploads = new UploadModule(0, '')
  readonly #line: Line
  readonly #topics = new Topics(this)

  constructor(address: string) {
    super()
    this.#line = new Line(() => new WebSocket(address), this)
  }

  async login({ userID, userSig }: { userID: string; userSig: string }) {
    if (userID !== this.factory.userHashID) {
      this.factory = new CreateMessageModule(userID)
      this.#uploads = new UploadModule(0, '')
    }
    // The user may have read them elsewhere meanwhile.
    this.#topics.clear()
    if (!(await this.#line.signIn(userID, userSig))) throw new Error('The signature is not valid')
    this.#tell(OUT_EVENT.SDK_READY)
  }

  async logout() {
    this.#uploads.end()
    myIdentityGroups.clear()
    this.factory = new CreateMessageModule('')
    this.#line.signOut()
    this.#tell(OUT_EVENT.SDK_NOT_READY)
  }

  async sendMessage(message: MessageJsSdk) {
    try {
      await this.#uploads.upload(message)
      const sent = await this.#line.ask('send', toDraft(message))
      this.#topics.add(sent.message, this.#reader)
      const stored = { ...toNativeMessage(sent.message), resultData: sent.result }
      return { code: 0, data: { message: fromTopicMessage(stored) } }
    } catch (error) {
      const { errorCode: code, errorMsg } = error as Partial<EngineFailure>
      throw code === undefined ? toSendFailure(error) : { code, message: errorMsg }
    }
  }

  async revokeMessage({ ID }: { ID?: string | 0 }) {
    const message = await this.#line.ask('revoke', String(ID))
    this.#topics.replace(message)
    return { code: 0, data: { message: fromTopicMessage(toNativeMessage(message)) } }
  }

  getMessageList({ nextReqMessageID, ...latest }: Latest) {
    return this.#history(latest, Number(nextReqMessageID ?? 0), OLDER, 'nextReqMessageID')
  }

  getMessageListHopping({ sequence, direction, ...page }: Hopping) {
    return this.#history(page, sequence, direction, 'nextMessageSeq')
  }

  async setMessageRead({ conversationID }: { conversationID: string }) {
    const id = getIDByConversationID(conversationID)
    const marked = await this.#line.ask('markRead', { id, position: this.#line.position ?? 0 })
    this.#topics.put(marked)
    for (const topic of marked) this.reportTopic(topic)
  }

  async getTopicList({ groupID }: { groupID: string }) {
    const topics = await this.loadTopics(groupID)
    return { code: 0, data: { successTopicList: topics.map((topic) => this.#toTopic(topic)) } }
  }

  async getJoinedCommunityList() {
    const groups = await this.#line.ask('groups', {})
    const groupList = groups.map((group) => toGroup(toNativeGroup(group, this.#reader)))
    this.#tell(OUT_EVENT.GROUP_LIST_UPDATED, groupList)
    return { code: 0, data: { groupList } }
  }

  async loadTopics(groupId: string): Promise<ChatTopic[]> {
    const topics = await this.#line.ask('topics', { groupId })
    this.#topics.put(topics)
    return topics
  }

  reportTopic(topic: ChatTopic): void {
    const groupID = getGroupIDByTopicID(topic.id)
    this.#tell(OUT_EVENT.TOPIC_UPDATED, { groupID, topic: this.#toTopic(topic) })
  }

  onConnecting(): void {
    this.#tell(OUT_EVENT.NET_STATE_CHANGE, { state: TYPES.NET_STATE_CONNECTING })
  }

  onConnected(): void {
    this.#tell(OUT_EVENT.NET_STATE_CHANGE, { state: TYPES.NET_STATE_CONNECTED })
  }

  onDisconnected(): void {
    this.#tell(OUT_EVENT.NET_STATE_CHANGE, { state: TYPES.NET_STATE_DISCONNECTED })
  }

  onEnded(reason: SignInEnd): void {
    const { multipleAccount, userSigExpired } = KIDOUTTYPES
    const type = reason === 'kicked' ? multipleAccount : userSigExpired
    this.#tell(OUT_EVENT.KICKED_OUT, { type })
    this.#tell(OUT_EVENT.SDK_NOT_READY)
  }

  onEvents(events: ChatEvent[], isLastPortion: boolean): void {
    const received = events.flatMap((event) => {
      this.#topics.hear(event, this.#reader)
      return this.#receive(event)
    })
    if (received.length > 0) this.#tell(OUT_EVENT.MESSAGE_RECEIVED, received)
    if (isLastPortion) this.#topics.reportChanges()
  }

  signOfLife() {
    return undefined
  }

  get #reader() {
    return this.factory.userHashID
  }

  /** The messages that the event brings; anything else is told at once. */
  #receive(event: ChatEvent) {
    if ('message' in event) {
      const message = fromTopicMessage(toNativeMessage(event.message))
      if (event.type === 'message') return [message]
      const { MESSAGE_REVOKED, MESSAGE_MODIFIED } = OUT_EVENT
      this.#tell(message.isRevoked ? MESSAGE_REVOKED : MESSAGE_MODIFIED, [message])
      return []
    }
    const { announcement, to } = event
    const groupID = typeof to === 'object' ? to.groupId : ''
    if (announcement.type === 'notice') {
      const { bizType: msgType, data } = announcement
      const customData = toBytes(JSON.stringify({ bizType: msgType, data }))
      const imReceiveType = MSGTYPES.OnReceiveRESTCustomData
      return toReceivedMessages({ imReceiveType, msgType, groupID, customData })
    }
    if (announcement.type === 'topicCreated') {
      this.#tell(OUT_EVENT.TOPIC_CREATED, { groupID, topicID: announcement.topicId })
    } else if (announcement.type === 'topicsDeleted') {
      this.#tell(OUT_EVENT.TOPIC_DELETED, { groupID, topicIDList: announcement.topicIds })
    }
    return []
  }

  #history<Place extends string>(
    { conversationID, count }: { conversationID: string; count: number },
    sequence: number | undefined,
    direction: number,
    place: Place,
  ) {
    const topicId = getIDByConversationID(conversationID)
    const from = sequence ? { sequence, isNewer: direction === NEWER } : undefined
    const page = this.#line.ask('history', { topicId, count, from })
    return historyPage(
      page.then((messages) => messages.map(toNativeMessage)),
      (messages) => ({ [place]: nextSequence(messages, direction) }),
    )
  }

  #toTopic(topic: ChatTopic) {
    const info = toNativeTopic(topic, this.#reader, isMyGroup)
    return toTopic(info, getGroupIDByTopicID(topic.id))
  }

  #tell(name: string, data?: unknown) {
    this.emit(name, { name, data })
  }
}

const toDraft = (message: MessageJsSdk): Draft => ({
  topicId: message.to,
  clientTime: Date.now(),
  random: message.random,
  priority: ZVIMMessagePriority.ZVIM_PRIORITY_DEFAULT,
  atUserList: message.atUserList,
  cloudCustomData: message.cloudCustomData,
  elements: toPlain([toNativeElement(message)]),
})

function toNativeElement({ elements: [first], payload = {} }: MessageJsSdk): NativeElement {
  if (first instanceof ImageElement) {
    const { imageInfoArray = [], path } = first.getCppElement()
    return { elemType: ZVIMElemType.ZVIM_ELEM_TYPE_IMAGE, path, imageList: imageInfoArray }
  }
  if (first instanceof VideoElement) {
    return { elemType: ZVIMElemType.ZVIM_ELEM_TYPE_VIDEO, ...first.getCppElement() }
  }
  const { text = '', index = 0, data = '', description: desc = '', extension = '' } = payload
  if (first instanceof FaceElement) {
    return { elemType: ZVIMElemType.ZVIM_ELEM_TYPE_FACE, index, data: toBytes(data) }
  }
  if (first instanceof CustomElement) {
    const content = { msgType: '', data: toBytes(data), desc, extension: toBytes(extension) }
    return { elemType: ZVIMElemType.ZVIM_ELEM_TYPE_CUSTOM, ...content }
  }
  return { elemType: ZVIMElemType.ZVIM_ELEM_TYPE_TEXT, text }
}
