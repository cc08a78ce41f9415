import type { Subscription } from 'rxjs'
import { ChannelErrorType, isVoiceType } from '#common/channel-kinds'
import { modalConfirm } from '../../components/ConfirmDialog/modal-confirm'
import { getFidByGroupId, getSidByTopicId } from '../../im/ids'
import type { SystemNotice } from '../../im/im-observables'
import { TimServices } from '../../im/tim-services'
import { defaultLogger, logToFile } from '../../log/page-log'
import { InteractServices } from '../../services/dialog-bus/interact-services'
import { getSingleInstance } from '../../services/service-look-up'
import { StreamServices } from '../../services/streams'
import { UserSliceAction } from '../../signin/my-user-info'
import { Service } from '../../signin/service-base'
import { channelNicknameChanged } from '../../store/page-actions'
import { CacheThrottle } from '../../timing/cache-throttle'
import { answerIn } from '../../webapi/replies'
import { read } from '../channel-api'
import { ChannelServices } from '../channel-services'
import { CommonServices } from '../common-services'
import { loadOpenChannel } from '../entering/load-open-channel'
import { explainDeletion } from '../entering/refused-entry'
import { RouteService } from '../entering/route-service'
import { askLasting } from '../lasting-reads'
import { multiUserSlice } from '../me/multi-user'
import { selectJoinedFirstChannelIds } from '../me/my-user-data'
import { PermissionServices } from '../me/permission-services'
import { configSlice } from '../notify/channel-config'
import { NotifyConfigService } from '../notify/notify-config-service'
import { groupSlice } from '../rooms/groups'
import { selectRoomOwners } from '../rooms/sub-channel-views'
import { ownerOf, selectSubChannelInfoById, subChannelSlice } from '../rooms/sub-channels'
import { UserServices } from '../user-services'
import { placeNow, readPlace } from '../visit/place'
import { NoticeLayer } from './notice-layer'
import { CHANNEL_RULES, type NoticeActions, PAGE_RULES, ROOM_RULES } from './notice-rules'
import { recountMentions } from './recount-mentions'
import { countUnread } from './unread-counts'

type Id = number | string

interface ChannelExtras {
  firstChannelId: Id
  inside: number
  viewSecondChannelList?: { secondChannelId: Id }[]
}

const MEMBERSHIP_DELAY = 1000

/** Keeps the user's channels in step with what the server says has changed in them. */
export class TimHandleServices extends Service implements NoticeActions {
  readonly #timServices = getSingleInstance(TimServices)
  readonly #streams = getSingleInstance(StreamServices)
  readonly #channelServices = getSingleInstance(ChannelServices)
  readonly #permissionServices = getSingleInstance(PermissionServices)
  readonly #userServices = getSingleInstance(UserServices)
  readonly #commonServices = getSingleInstance(CommonServices)
  readonly #notifyConfig = getSingleInstance(NotifyConfigService)
  readonly #routeService = getSingleInstance(RouteService)
  readonly #environment = {
    noticesOf: this.#timServices.getSYSObservable,
    actions: this,
    isAbout: this.#isAbout.bind(this),
  }
  readonly messageCountThrottle = new CacheThrottle<number>({
    callback: (ids) => this.updateTopicNewMessageCount(ids),
  })
  readonly batchQuerySwitchThrottle = new CacheThrottle<number>({
    callback: (ids) => this.batchQueryFirstExtraInfo(ids),
  })
  #channelLayer: NoticeLayer | undefined
  #roomLayer: NoticeLayer | undefined
  #requests: Subscription[] = []

  constructor() {
    super()
    new NoticeLayer(PAGE_RULES, this.#environment)
    recountMentions(this.#timServices)
    this.#timServices
      .getAnyObservable('CHANNEL_MESSAGE_COUNT')
      .subscribe((ids) => this.messageCountThrottle.addList(ids))
    this.#timServices.getAnyObservable('TIM_GROUP_UPDATE').subscribe((ids) => {
      this.updateMembership(ids)
      this.#notifyConfig.loadAllNotifyStateConfig()
    })
    this.#timServices
      .getAnyObservable('TOPIC_NOTIFY_SWITCH_STATE')
      .subscribe(({ firstChannelId }) =>
        this.#notifyConfig.updateChannelNotifyStateByFirstChannelID(firstChannelId),
      )
    this.#timServices
      .getAnyObservable('TOPIC_LIST_DEL')
      .subscribe(({ groupID, topicIDList }) => this.#dropTopics(groupID, topicIDList))
    this.#streams.subscribe('UPDATE_SUB_CHANNEL_INFO', (info) => {
      this.#timServices.setChannelInfo(info)
      const { inside = 0, isOwner = 0, highestIdentityGroupId = '', showTagList = [] } = info
      const standing = { inside, isOwner, highestIdentityGroupId, showTagList }
      this.dispatch(UserSliceAction.updateUserSubChannelInfo(standing))
    })
  }

  registerTimServices(): void {
    this.clearRegister()
    this.#channelLayer = new NoticeLayer(CHANNEL_RULES, this.#environment)
    this.#requests = [
      this.#streams.subscribe('UPDATE_ALL', () => this.updateAll()),
      this.#streams.subscribe('UPDATE_FIRST_CHANNEL', () => this.updateFirstChannel()),
      this.#streams.subscribe('UPDATE_SECOND_CHANNEL', () => this.updateSecondChannel()),
    ]
  }

  clearRegister(): void {
    this.#channelLayer?.end()
    for (const request of this.#requests) request.unsubscribe()
  }

  registerTimServices2(): void {
    this.clearRegister2()
    this.#roomLayer = new NoticeLayer(ROOM_RULES, this.#environment)
  }

  clearRegister2(): void {
    this.#roomLayer?.end()
  }

  updateAll(): void {
    this.updateFirstChannel()
    this.updateSecondChannel()
  }

  updateFirstChannel(): void {
    const { firstChannelId } = readPlace()
    if (!firstChannelId) return
    // Nobody is told of the same change twice.
    loadOpenChannel(firstChannelId, true)
    this.#channelServices.getLv2ChannelList(firstChannelId, true)
  }

  async updateSecondChannel(): Promise<void> {
    const { firstChannelId, secondChannelId } = readPlace()
    if (!secondChannelId) return
    const isStillThere = placeNow()
    this.#channelServices.getLv2IdentityGroupAll(secondChannelId, true)
    const ask = () => this.#askRoomRights(secondChannelId)
    const reply = await askLasting('room', { firstChannelId, secondChannelId }, ask)
    if (!reply?.error || !isStillThere()) return
    defaultLogger.info('The open room is not open to its user any more', reply.error)
    this.#routeService.enterSubChannelErrorHandle(firstChannelId, secondChannelId, reply)
  }

  updateSubChannels(): void {
    const { firstChannelId } = readPlace()
    if (firstChannelId) this.#channelServices.getLv2ChannelList(firstChannelId, true)
  }

  updateOpenChannel(changes: object): void {
    this.#channelServices.updateFirstChannelInfo(readPlace().firstChannelId, changes)
  }

  updateRoom({ secondChannelId }: SystemNotice, changes: object): void {
    if (secondChannelId) this.#channelServices.updateSecondChannelInfo(secondChannelId, changes)
  }

  updateRoomRights({ secondChannelId }: SystemNotice): void {
    if (secondChannelId !== readPlace().secondChannelId) return
    // Under another name than the room's own update: that sees to a refusal, and has to go on.
    askLasting('room rights', readPlace(), () => this.#askRoomRights(secondChannelId))
  }

  async #askRoomRights(secondChannelId: number) {
    return answerIn(await this.#permissionServices.setLv2PermissionData(secondChannelId, true))
  }

  async updateNotifyState({ firstChannelId }: SystemNotice): Promise<void> {
    if (!firstChannelId) return
    await this.#notifyConfig.updateChannelNotifyStateByFirstChannelID(firstChannelId)
    this.messageCountThrottle.add(firstChannelId)
  }

  async updateAllNotifyStates({ addFirstChannelIds }: SystemNotice): Promise<void> {
    if (!Array.isArray(addFirstChannelIds)) return
    await this.#notifyConfig.loadAllNotifyStateConfig()
    this.messageCountThrottle.addList(addFirstChannelIds.map(Number))
  }

  updateIdentityGroups({ firstChannelId }: SystemNotice): void {
    if (firstChannelId) this.#channelServices.getLv1IdentityGroupAll(firstChannelId, true)
  }

  updateMembership(firstChannelIds: unknown): void {
    if (!Array.isArray(firstChannelIds)) return
    this.batchQuerySwitchThrottle.addList(firstChannelIds.map(Number).filter(Boolean))
  }

  changeMembership({ firstChannelId, inside = 0 }: SystemNotice): void {
    logToFile('info', '1213 用户加入或者退出频道变更通知', { firstChannelId, inside })
    if (!firstChannelId) return
    getSingleInstance(InteractServices).emit('CLOSE_BY_CHANNEL_JOINED', { firstChannelId, inside })
    api.tray.removeMsg(String(firstChannelId)).catch(() => {})
    const uid = this.currentUid
    const update = async () => {
      if (uid !== this.currentUid) return
      this.dispatch(
        configSlice.actions.updateFirstChannelConfigByID({
          id: firstChannelId,
          changes: { inside },
        }),
      )
      this.#channelServices.updateOneForUserFirstChannel(firstChannelId, { inside })
      this.#timServices.updateChannelMessageCount(firstChannelId)
      if (inside === 1) {
        await this.#channelServices.getLv1ChannelList(readPlace().firstChannelId, 'update')
      }
      // The list's first page may not hold it.
      if (inside === 1 || this.#isAbout({ firstChannelId }, 'joined')) {
        const error = await this.#channelServices.getLv1ChannelInfo(firstChannelId, true)
        // It was dissolved: nothing of it can be asked for.
        if (error === ChannelErrorType.inExistence) return
      }
      this.#streams.getStream('UPDATE_ALL').next()
    }
    setTimeout(update, MEMBERSHIP_DELAY)
  }

  updateMute(muteInfo: SystemNotice): void {
    const { originMessage: _, ...info } = muteInfo
    this.#userServices.updateChannelInfo({ muteInfo: info })
  }

  updateMember({ hashUid }: SystemNotice, member: object): void {
    if (hashUid) this.#commonServices.updateUserProp({ ...member, hashUid })
  }

  updateChannelNickname(notice: SystemNotice): void {
    const { uid, firstChannelId, channelNickname = '' } = notice
    this.updateMember(notice, { channelNickname })
    if (Number(uid) === Number(this.currentUid) && firstChannelId) {
      this.#channelServices.updateOneForUserFirstChannel(firstChannelId, { channelNickname })
    }
    this.dispatch(channelNicknameChanged({ uid, firstChannelId, channelNickname }))
  }

  updateChannelPicture(
    { firstChannelId, imgUrl }: SystemNotice,
    field: 'headUrl' | 'bannerUrl',
  ): void {
    if (!firstChannelId || !imgUrl) return
    this.#channelServices.updateFirstChannelInfo(firstChannelId, { [field]: imgUrl })
  }

  tellRemoval({ firstChannelId }: SystemNotice): void {
    if (!firstChannelId) return
    this.#channelServices.updateOneForUserFirstChannel(firstChannelId, { inside: 0 })
    const open = readPlace()
    const room = selectSubChannelInfoById(this.getState(), open.secondChannelId)
    // A voice room says it itself.
    if (open.firstChannelId !== firstChannelId || isVoiceType(room?.secondChannelType)) {
      return
    }
    const isStillThere = placeNow()
    modalConfirm({
      title: '提示',
      content: '你已被移出频道～',
      noCancel: true,
      forceShow: true,
      onClose: () => {
        // What a visitor may still see there, he sees as a visitor.
        if (isStillThere()) {
          this.#routeService.jumpToChannel(open.firstChannelId, open.secondChannelId)
        }
      },
    })
  }

  askForRestart(): void {
    const text = '我们优化了部分消息体验，消息收发更快啦！重新进入频道即可提速哦～'
    this.#timServices.showAlert(text, '立刻体验')
  }

  /** Counts what waits in each of these first-level channels. */
  updateTopicNewMessageCount(firstChannelIds: number[]): void {
    const { common } = this.getState()
    const open = readPlace()
    const owners = selectRoomOwners(this.getState(), open.firstChannelId)
    const isWatching = common.titleBar.isWindowSeen
    const firstChannels = firstChannelIds.flatMap((firstChannelID) => {
      const group = this.#timServices.getGroupByFirstChannelId(firstChannelID)
      if (!group) return []
      const topics = Object.values(group.topicListCache)
      if (owners.has(firstChannelID)) {
        this.#timServices.getAnyObservable('TOPIC_LIST_UPDATED').next(topics)
      }
      const rooms = topics.map((topic) => {
        const sid = getSidByTopicId(topic.topicID)
        return {
          topic,
          config: common.config.secondChannelConfig[sid],
          isWatched: isWatching && sid === open.secondChannelId,
        }
      })
      const channel = common.config.firstChannelConfig[firstChannelID]
      return [{ firstChannelID, ...countUnread(channel, rooms) }]
    })
    const uid = this.currentUid
    if (firstChannels.length === 0 || !uid) return
    this.dispatch(multiUserSlice.actions.updateManyForUserFirstChannels({ uid, firstChannels }))
  }

  /** Asks for membership and visible rooms of several channels at once. */
  async batchQueryFirstExtraInfo(firstChannelIds: number[]): Promise<void> {
    const uid = this.currentUid
    const params = { firstChannelIdsStr: firstChannelIds.join(',') }
    const path = 'v3/first/batchQueryFirstExtraInfo'
    const ask = async () => answerIn(await read<Record<string, ChannelExtras>>(path, params))
    // Only what is written in channels that the user is known to have joined counts as unread.
    const reply = await askLasting(`${path}/${params.firstChannelIdsStr}`, {}, ask)
    if (reply?.error !== 0 || !reply.data || !uid || uid !== this.currentUid) return
    const channels = Object.values(reply.data).map(({ viewSecondChannelList = [], ...rest }) => ({
      ...rest,
      rooms: viewSecondChannelList.map(({ secondChannelId }) => Number(secondChannelId)),
    }))
    const firstChannels = channels.map(({ firstChannelId, inside }) => ({
      firstChannelID: Number(firstChannelId),
      inside,
    }))
    this.dispatch(multiUserSlice.actions.updateManyForUserFirstChannels({ uid, firstChannels }))
    this.#notifyConfig.updateConfig({
      firstChannelConfig: Object.fromEntries(
        channels.map(({ firstChannelId, inside }) => [firstChannelId, { inside }]),
      ),
      secondChannelConfig: Object.fromEntries(
        channels.flatMap(({ firstChannelId, rooms }) =>
          rooms.map((id) => [id, { secondChannelId: id, parentChannelID: firstChannelId }]),
        ),
      ),
    })
    this.#notifyConfig.removeAllNotEnabledSecondChannelConfigs(
      Object.fromEntries(channels.map(({ firstChannelId, rooms }) => [firstChannelId, rooms])),
    )
    this.messageCountThrottle.addList(firstChannelIds)
  }

  #dropTopics(groupID: string, topicIDList: string[]) {
    const firstChannelID = getFidByGroupId(groupID)
    const delIDs = topicIDList.map(getSidByTopicId)
    const open = readPlace()
    for (const id of delIDs) {
      api.tray.removeMsg(String(firstChannelID), String(id)).catch(() => {})
      // First, or the way out leads back to it. It may be linked in where the user is.
      for (const fid of new Set([firstChannelID, open.firstChannelId])) {
        const place = { firstChannelID: fid, secondChannelID: id }
        this.dispatch(groupSlice.actions.removeSecondChannelFromGroup(place))
      }
    }
    const isOpen = (id: number) => id === open.secondChannelId
    const forget = (delIDs: number[]) =>
      this.dispatch(subChannelSlice.actions.removeSecondChannels({ delIDs }))
    if (delIDs.some(isOpen)) {
      const leave = () =>
        this.#streams.getStream('EXIT_SUB_CHANNEL_HANDLE').next(open.firstChannelId)
      // Behind the notice the room stays what it is.
      explainDeletion(open.secondChannelId, leave).then(() => forget(delIDs.filter(isOpen)))
    }
    forget(delIDs.filter((id) => !isOpen(id)))
  }

  #isAbout(
    { firstChannelId = 0, secondChannelId = 0 }: SystemNotice,
    about: 'open' | 'joined' | 'owner' | 'room',
  ): boolean {
    const state = this.getState()
    const open = readPlace()
    switch (about) {
      case 'open':
        return firstChannelId === open.firstChannelId
      case 'joined':
        return selectJoinedFirstChannelIds(state).some((id) => Number(id) === firstChannelId)
      case 'owner': {
        const room = selectSubChannelInfoById(state, open.secondChannelId)
        return firstChannelId === ownerOf(room, open.firstChannelId)
      }
      case 'room':
        return secondChannelId === open.secondChannelId
    }
  }
}
