import { pick } from 'es-toolkit'
import { notify } from '../../components/ToastHost/notify'
import { getConversationID, getSidByTopicId } from '../../im/ids'
import type { ImTopic } from '../../im/im-records'
import { TimServices } from '../../im/tim-services'
import { getSingleInstance } from '../../services/service-look-up'
import { StreamServices } from '../../services/streams'
import { Service } from '../../signin/service-base'
import type { RootState } from '../../start/create-store'
import { DataCenter } from '../../store/data-center'
import { userHttp } from '../../webapi/http'
import { type Id, multiUserSlice } from '../me/multi-user'
import { NotifyConfigService } from '../notify/notify-config-service'
import { myMessageHintSlice } from './my-message-hints'
import { mySubChannelMsgsSlice, type SubChannelMsg } from './my-sub-channel-messages'
import { ownerOf, type SecondChannelInfo, subChannelSlice } from './sub-channels'

type LastMessage = SubChannelMsg['lastMessage']

const VISITED_CHATS_KEY = 'zv_channel_not_inside_chat_channel_unread_last_seq'
const nothingUnread = {
  groupAtInfoList: [],
  unreadCount: 0,
  atUnreadCount: 0,
  atUserUnreadCount: 0,
}

/** What waits for the user in each sub-channel, and whether he wants to be told of it. */
export class SubChannelListServices extends Service {
  readonly #streams = getSingleInstance(StreamServices)
  /** Conversation of the open sub-channel. */
  topicId = ''
  currentSid = 0
  initd = false

  /** Called with every sub-channel that opens. */
  init(firstChannelId: number, secondChannelId: number): void {
    this.topicId = getConversationID(firstChannelId, secondChannelId)
    this.currentSid = secondChannelId
    if (this.initd) return
    this.initd = true
    getSingleInstance(TimServices)
      .getAnyObservable('TOPIC_LIST_UPDATED')
      .subscribe((update) => this.subTopicChangeHandle(update))
  }

  /** Of the open sub-channel only the mentions count, which its room offers to jump to. */
  subTopicChangeHandle(update: ImTopic | ImTopic[]): void {
    const records = [update].flat().flatMap((topic) => {
      const sid = topic.topicID ? getSidByTopicId(topic.topicID) : 0
      if (!sid) return []
      if (!this.#isOpen(sid)) return [toRecord(sid, topic)]
      this.#tellMentions(topic.groupAtInfoList)
      return []
    })
    if (records.length > 0) {
      this.dispatch(mySubChannelMsgsSlice.actions.upsertManySubChannelMsgs(records))
    }
  }

  /** With `republish`, the mentions that are cleared can still be jumped to in the open room. */
  clearSubChannelUnreadCountStatus(secondChannelId: number, republish = false): void {
    if (republish && this.#isOpen(secondChannelId)) {
      this.#tellMentions(this.#recordOf(secondChannelId)?.groupAtInfoList)
    }
    this.updateSubMsgInfo({ id: secondChannelId, ...nothingUnread })
  }

  clearSubChannelAllAtInfo(secondChannelIds: number[]): void {
    this.dispatch(mySubChannelMsgsSlice.actions.clearMySubChannelAllAtInfo(secondChannelIds))
  }

  /** Remembers up to where these rooms of channels that the user has not joined are read. */
  markNotSideChatChannelUnread(secondChannelIds: number[]): void {
    const marks = secondChannelIds.flatMap((id) => {
      const lastMessage = this.#recordOf(id)?.lastMessage
      return lastMessage ? [[id, lastMessage]] : []
    })
    DataCenter.localStorage.set(VISITED_CHATS_KEY, Object.fromEntries(marks))
  }

  /** @offered */
  getNotSideChatChannelUnread(secondChannelId: number): LastMessage | 0 {
    const marks = DataCenter.localStorage.get(VISITED_CHATS_KEY) as Record<Id, LastMessage> | null
    return marks?.[secondChannelId] ?? 0
  }

  updateClearAllHint(): void {
    this.dispatch(myMessageHintSlice.actions.clearAllHintByID(this.getCurrentSecondChannelID()))
  }

  clearPostSubChannelTimeStamp(secondChannelId: number): void {
    const user = { uid: this.currentUid, subChannelIds: [secondChannelId] }
    this.dispatch(multiUserSlice.actions.clearPostSubChannelTimeStamp(user))
  }

  /** @offered */
  clearLastMessageStatus(secondChannelId: number): void {
    this.dispatch(subChannelSlice.actions.lv2channelUpdateReadLastMessage(secondChannelId))
  }

  /** Switches the notices of one sub-channel or of a whole group. */
  async updateSubChannelMessageNotifyState({
    firstChannelId,
    secondChannelIds,
    notifyStatus,
    source,
  }: {
    firstChannelId: number
    secondChannelIds: number[]
    notifyStatus: number
    /** 1 from the room's title bar, 2 from the menus of the side bar. */
    source: number
  }): Promise<void> {
    const secondChannelIdsStr = secondChannelIds.join(',')
    const fields = { firstChannelId, notifyStatus, source, secondChannelIdsStr }
    const reply = await userHttp
      .post('/japi/channel/pc/second/notify/set', fields)
      .catch(() => undefined)
    if (reply?.error !== 0) {
      notify('info', reply?.msg || '网络错误')
      return
    }
    notify('info', notifyStatus ? '消息通知已打开' : '消息通知已关闭')
    this.updateSubChannelAll(
      secondChannelIds.map((secondChannelId) => ({ secondChannelId, notifyStatus })),
    )
    const service = getSingleInstance(NotifyConfigService)
    // A room that is linked in has its switch among those of the channel that owns it.
    const rooms = this.getState().channel.subChannel.entities
    const channels = new Set(secondChannelIds.map((id) => ownerOf(rooms[id], firstChannelId)))
    await Promise.all(
      [...channels].map((id) => service.updateChannelNotifyStateByFirstChannelID(id)),
    )
  }

  updateSubMsgInfo(record: SubChannelMsg): void {
    this.dispatch(mySubChannelMsgsSlice.actions.upsertManySubChannelMsgs([record]))
  }

  /** @offered */
  updateSubMsgInfoAll(records: Record<Id, SubChannelMsg>): void {
    this.dispatch(mySubChannelMsgsSlice.actions.upsertManySubChannelMsgs(records))
  }

  updateSubInfo(record: SecondChannelInfo): void {
    this.dispatch(subChannelSlice.actions.upsertOneSecondChannelInfo(record))
  }

  updateSubChannelAll(records: SecondChannelInfo[]): void {
    this.dispatch(subChannelSlice.actions.upsertManySubChannel(records))
  }

  /** @offered */
  updateOne(secondChannelId: number, { notifyStatus }: { notifyStatus: number }): void {
    this.updateSubInfo({ secondChannelId, notifyStatus })
  }

  getCurrentSecondChannelID(): number {
    return this.getState().common.channel.secondChannelId
  }

  /** @offered */
  getStore<Branch extends keyof RootState>(branch: Branch): RootState[Branch] {
    return structuredClone(this.getState()[branch])
  }

  /**
   * Leaves out the open sub-channel.
   * @offered
   */
  subChannelFilter<Item extends { conversationID?: string }>(items: Item[]): Item[] {
    return items.filter(({ conversationID }) => conversationID !== this.topicId)
  }

  #isOpen = (secondChannelId: number) => secondChannelId === this.currentSid

  #recordOf = (secondChannelId: number): SubChannelMsg | undefined =>
    this.getState().user.mySubChannelMsgs.entities[secondChannelId]

  #tellMentions(mentions: unknown[] = []): void {
    if (mentions.length > 0) this.#streams.getStream('AT_ME_SUB_CHANNEL_LIST').next(mentions)
  }
}

function toRecord(id: number, topic: ImTopic): SubChannelMsg {
  const { groupAtInfoList = [], lastMessage, ...counters } = topic
  return {
    id,
    groupAtInfoList,
    ...pick(counters, ['nextMessageSeq', 'unreadCount', 'atUnreadCount', 'atUserUnreadCount']),
    lastMessage: lastMessage && pick(lastMessage, ['sequence']),
  }
}
