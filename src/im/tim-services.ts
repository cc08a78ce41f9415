import { isAnyOf } from '@reduxjs/toolkit'
import {
  defer,
  filter,
  firstValueFrom,
  type Observable,
  Subject,
  type Subscription,
  switchMap,
  take,
  takeUntil,
} from 'rxjs'
import type {} from '#bridge/globals'
import type { EnumBizType } from '#common/biz-types'
import { defaultLogger, getIsDebug } from '../log/page-log'
import type { LatestStream } from '../services/latest-stream'
import { Service } from '../signin/service-base'
import { startAppListening } from '../store/app-store'
import { appReady } from '../store/page-actions'
import { userLeft } from '../store/per-user'
import { userHttp } from '../webapi/http'
import * as ids from './ids'
import { ImConnection } from './im-connection'
import { IM, IM_SDK_STATE, type IM_SDK_TYPE } from './im-constants'
import { loadHoppingPage, loadLatestPage } from './im-history'
import { type ChannelWay, IMManager } from './im-manager'
import { ImMessages, type NewMessage } from './im-messages'
import { ImObservables, type SystemNotice } from './im-observables'
import type { UIEvent } from './im-proxy'
import type {
  CachedGroup,
  HoppingPage,
  ImGroup,
  ImMessage,
  ImTopic,
  LatestPage,
  SendResult,
} from './im-records'
import type { ENUM_RX_TYPE, ENUM_TOPIC_TYPE } from './im-streams'
import { myGroupSlice, selectAllMyGroups } from './my-groups'
import { sortReceived, toPlain } from './received-messages'
import { TopicLists } from './topic-lists'

type ChannelId = number | string

/** Somebody has written in a sub-channel that the user may not be looking at. */
export interface NewMessageEvent {
  fid: number
  sid: number
  /** What came since the sub-channel last changed, the latest last. */
  messages: ImMessage[]
}

const PERMISSIONS = '/japi/channel/pc/v3/second/permission'
const LATEST_COUNT = 20
const HOPPING_COUNT = 15

/** The page's one service for the chat. Others write through it, and hear through its streams. */
export class TimServices extends Service {
  readonly tim = new IMManager()
  readonly #connection = new ImConnection(this.tim)
  readonly #messages = new ImMessages(this.tim)
  readonly #observables = new ImObservables()
  readonly #topicLists = new TopicLists({
    isReady: (groupID) =>
      this.stateIM$.value === 1 && this.tim.getIM(groupID).stateIM$.value === IM_SDK_STATE.READY,
    load: (groupID) => this.#loadTopics(groupID),
    onUpdated: (topics) => this.getAnyObservable('TOPIC_LIST_UPDATED').next(topics),
    onStored: (groupID) => this.updateChannelMessageCount(ids.getFidByGroupId(groupID)),
  })
  readonly #left$ = new Subject<void>()
  /** By sub-channel, until it is told to have changed. */
  readonly #received = new Map<number, ImMessage[]>()

  /** 1 while the chat can be used. */
  readonly stateIM$ = this.#connection.stateIM$
  readonly usedElsewhere$ = this.#connection.usedElsewhere$
  /**
   * 1 while the user is signed in there.
   * @offered
   */
  readonly imLoginState$ = this.#connection.signIn.state$
  readonly newMessage$ = new Subject<NewMessageEvent>()

  constructor() {
    super()
    this.#followClients()
    this.#followGroups()
    // The next user must not see the channels of this one, nor be told his notices.
    startAppListening({ actionCreator: userLeft, effect: () => this.clearSdk() })
    if (getIsDebug()) Object.assign(globalThis, { __im: this })
  }

  /** Signs the page's user in, or takes over his new token. */
  login = (callback?: (timUid: string) => void) => this.#connection.login(callback)
  waitIMReady = (milliseconds?: number) => this.#connection.waitIMReady(milliseconds)
  showAlert = (text: string, okText?: string, canReconnect?: boolean) =>
    this.#connection.showAlert(text, okText, canReconnect)

  clearSdk(): Promise<void> {
    this.#left$.next()
    this.#connection.reset()
    this.#topicLists.clear()
    this.#observables.forgetNotices()
    this.#received.clear()
    return this.tim.clearSdk()
  }

  /** Takes the permissions of a sub-channel, which tell by which client its channel is served. */
  setChannelInfo = (channel: ChannelWay) => this.tim.setChannelInfo(channel)

  sendUIEvent(event: UIEvent): void {
    this.tim
      .sendUIEvent(event)
      .catch((error) => defaultLogger.warn('The chat was not told', event.type, error))
  }

  getAnyObservable = <Name extends ENUM_TOPIC_TYPE>(name: Name) => this.#observables.getAny(name)
  getObservable = (kind: ENUM_RX_TYPE, sid?: ChannelId): Subject<ImMessage[]> =>
    this.#observables.get(kind, sid)
  getSYSObservable = (bizType: EnumBizType): LatestStream<SystemNotice> =>
    this.#observables.getNotices(bizType)

  getGroupById = (groupID: string): CachedGroup | undefined => this.#topicLists.get(groupID)
  getGroupByFirstChannelId = (fid: ChannelId) => this.getGroupById(ids.getGroupID(fid))
  /** @offered */
  getAllGroupList = (): CachedGroup[] => this.#topicLists.getAll()
  addOrUpdateGroup = (group: ImGroup): CachedGroup => this.#topicLists.put(group)
  updateGroupTopicList = ({ groupID, topicList }: { groupID: string; topicList: ImTopic[] }) =>
    this.#topicLists.putTopics(groupID, topicList)
  /** @offered */
  delGroupTopicList = ({ groupID, topicList }: { groupID: string; topicList: string[] }) =>
    this.#topicLists.deleteTopics(groupID, topicList)

  getGroupTopicListAsync(groupIDs: string[]): void {
    if (groupIDs.length === 0) return
    this.#topicLists.request(groupIDs)
    this.getAnyObservable('TIM_GROUP_UPDATE').next(groupIDs.map(ids.getFidByGroupId))
  }

  /** Once the channel's client has said whether it is ready. Before, it can't make messages. */
  whenAnswered = (fid: ChannelId): Promise<unknown> =>
    firstValueFrom(this.tim.getIM(ids.getGroupID(fid)).stateIM$)
  createMsg = (message: NewMessage): ImMessage => this.#messages.create(message)
  sendMsg = (message: ImMessage): Promise<SendResult> => this.#messages.send(message)
  /** @offered */
  resendMessage = (message: ImMessage) => this.#messages.resend(message)
  /** @offered */
  revokeMessage = (message: ImMessage) => this.#messages.revoke(message)

  /** Direction 0 goes on to older messages, 1 to newer ones. */
  getMessageListHopping(
    conversationID: string,
    sequence: number | undefined,
    direction = 0,
    count = HOPPING_COUNT,
  ): Observable<HoppingPage> {
    return defer(() =>
      loadHoppingPage(this.tim, { conversationID, sequence: sequence ?? 0, direction, count }),
    )
  }

  /** The page comes once the chat is ready. */
  getMessageListByCIDWithLogin(
    { cvtID, nextID }: { cvtID: string; nextID?: number | string },
    onPage: (page: LatestPage) => void,
    onError?: (error: unknown) => void,
  ): Subscription {
    const options = { conversationID: cvtID, count: LATEST_COUNT, nextReqMessageID: nextID }
    return this.#whenReady(() => loadLatestPage(this.tim, options)).subscribe({
      next: onPage,
      error: onError,
    })
  }

  /** A sub-channel with the user's counters, as soon as the chat knows them. */
  async getTopic(fid: ChannelId, sid: ChannelId): Promise<ImTopic | undefined> {
    const groupID = ids.getGroupID(fid)
    const find = () =>
      this.getGroupById(groupID)?.topicListCache[ids.getConversationID(fid, sid, false)]
    if (find()) return find()
    const loading = this.#whenReady(() => this.#loadTopics(groupID))
    const topicList = await firstValueFrom(loading, { defaultValue: [] }).catch(() => [])
    if (topicList.length > 0) this.updateGroupTopicList({ groupID, topicList })
    return find()
  }

  /** Waits until the chat is ready. */
  setMessageRead(fid?: ChannelId, sid?: ChannelId): void {
    if (!fid || !sid) return
    this.#whenReady(() => this.markRoomRead(fid, sid)).subscribe({
      error: (error) => defaultLogger.warn('Not marked as read', fid, sid, error),
    })
  }

  setSubChannelMessageRead = (fid?: ChannelId, sid?: ChannelId) => this.setMessageRead(fid, sid)

  /** Marks every room of a channel as read. Fails where the chat doesn't take that. */
  async batchMarkConversationReaded(fid: ChannelId): Promise<void> {
    const groupID = ids.getGroupID(fid)
    const topics = Object.keys(this.getGroupById(groupID)?.topicListCache ?? {})
    if (topics[0]) await this.#findWay(fid, ids.getSidByTopicId(topics[0]))
    await this.tim
      .getIM(groupID)
      .safeRequest<unknown>((im) =>
        im.batchMarkConversationReaded
          ? im.batchMarkConversationReaded(groupID)
          : Promise.all(topics.map((id) => im.setMessageRead({ conversationID: `GROUP${id}` }))),
      )
    this.updateChannelMessageCount(fid)
  }

  /** Fails where the chat doesn't take that. */
  async markRoomRead(fid: ChannelId, sid: ChannelId): Promise<void> {
    const conversationID = ids.getConversationID(fid, sid)
    await this.#findWay(fid, sid)
    await this.tim.getIM(conversationID).safeRequest((im) => im.setMessageRead({ conversationID }))
    this.updateChannelMessageCount(fid)
  }

  updateChannelMessageCount(fid: ChannelId): void {
    this.getAnyObservable('CHANNEL_MESSAGE_COUNT').next([Number(fid)])
  }

  /** Rooms are also marked in channels of which none was opened yet. The other way would drop that. */
  async #findWay(fid: ChannelId, sid: ChannelId): Promise<void> {
    if (this.tim.knowsWayOf(fid)) return
    const params = { secondChannelId: sid }
    const { data } = await userHttp.get<ChannelWay>(PERMISSIONS, { params })
    if (data?.extFirstChannelId) this.tim.noteWay(data)
  }

  /** Only for the user who is signed in now. */
  #whenReady<Value>(load: () => Promise<Value>): Observable<Value> {
    return this.stateIM$.pipe(
      filter((state) => state === 1),
      take(1),
      switchMap(load),
      takeUntil(this.#left$),
    )
  }

  #followClients() {
    const on = <Data>(name: string, listener: (data: Data) => void) =>
      this.tim.on(name, ({ data }) => listener(data as Data))
    this.tim.on(IM.EVENT.SDK_READY, ({ __imType }) => this.#loadGroups(__imType))
    on(IM.EVENT.MESSAGE_RECEIVED, (records: ImMessage[]) => this.#onReceived(records))
    on(IM.EVENT.MESSAGE_MODIFIED, (records: ImMessage[]) => this.#onChanged('mmsg', records))
    on(IM.EVENT.MESSAGE_REVOKED, (records: ImMessage[]) => this.#onChanged('rmgs', records))
    on(IM.EVENT.GROUP_LIST_UPDATED, (groups: ImGroup[]) => groups.forEach(this.addOrUpdateGroup))
    on(IM.EVENT.TOPIC_UPDATED, (update: { groupID: string; topic?: ImTopic }) =>
      this.#onTopicUpdated(update),
    )
    on(IM.EVENT.TOPIC_CREATED, ({ groupID }: { groupID: string }) =>
      this.getGroupTopicListAsync([groupID]),
    )
    on(IM.EVENT.TOPIC_DELETED, (deleted: { groupID: string; topicIDList: string[] }) => {
      this.#topicLists.deleteTopics(deleted.groupID, deleted.topicIDList)
      this.getAnyObservable('TOPIC_LIST_DEL').next(deleted)
    })
  }

  #followGroups() {
    this.stateIM$.pipe(filter((state) => state === 1)).subscribe(() => this.#topicLists.resume())
    this.getAnyObservable('FIRST_CHANNEL_LIST_UPDATED').subscribe((channels) =>
      this.getGroupTopicListAsync(channels.map(({ id }) => ids.getGroupID(id))),
    )
    startAppListening({
      matcher: isAnyOf(myGroupSlice.actions.initAllGroupList, appReady),
      effect: (_action, { getState }) =>
        this.getGroupTopicListAsync(selectAllMyGroups(getState()).map(({ groupID }) => groupID)),
    })
  }

  /** Either client knows them all. */
  #loadGroups(imType: IM_SDK_TYPE) {
    const proxy = this.tim.getIMByType(imType)
    const load = () => proxy.safeRequest((im) => im.getJoinedCommunityList())
    this.#whenReady(load).subscribe({
      next: ({ data }) =>
        this.dispatch(myGroupSlice.actions.initAllGroupList(toPlain(data.groupList))),
      error: (error) => defaultLogger.error('No joined groups', error),
    })
  }

  async #loadTopics(groupID: string): Promise<ImTopic[]> {
    const im = this.tim.getIM(groupID)
    const reply = await im.safeRequest((im) => im.getTopicList({ groupID, topicIDList: [] }))
    return reply.data.successTopicList ?? []
  }

  #onReceived(records: ImMessage[]) {
    const { notices, systemMessages, messages } = sortReceived(records)
    for (const { bizType, data } of notices) this.#observables.getNotices(bizType).next(data)
    for (const message of systemMessages) this.#publish('rsys', message)
    for (const [sid, batch] of messages) {
      this.#received.set(sid, [...(this.#received.get(sid) ?? []), ...batch])
      this.getObservable('rnew', sid).next(batch)
    }
  }

  #onChanged(kind: ENUM_RX_TYPE, records: ImMessage[]) {
    if (records.length === 0) return
    for (const record of records) this.#publish(kind, record)
    this.getObservable(kind).next(records)
  }

  #publish(kind: ENUM_RX_TYPE, message: ImMessage) {
    this.getObservable(kind, ids.getSidByTopicId(message.to ?? '')).next([message])
  }

  #onTopicUpdated({ groupID, topic }: { groupID: string; topic?: ImTopic }) {
    if (!topic) return
    const known = this.getGroupById(groupID)?.topicListCache[topic.topicID]
    this.#topicLists.update({ ...topic, groupID })
    const fid = ids.getFidByGroupId(groupID)
    const sid = ids.getSidByTopicId(topic.topicID)
    const messages = this.#takeNews(sid, topic.lastMessage, known?.lastMessage)
    if (topic.unreadCount > 0) this.newMessage$.next({ fid, sid, messages })
    // The tray may not be listening yet.
    else api.tray.removeMsg(String(fid), String(sid)).catch(() => {})
  }

  /** Several may come before the sub-channel changes, and a client may tell of the change first. */
  #takeNews(sid: number, latest?: ImMessage, known?: ImMessage): ImMessage[] {
    const received = this.#received.get(sid) ?? []
    this.#received.delete(sid)
    const heard = Math.max(...[known, ...received].map((message) => message?.sequence ?? 0))
    return latest && (latest.sequence ?? 0) > heard ? [...received, latest] : received
  }
}
