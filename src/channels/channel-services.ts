import { toSafeChannelId } from '#common/channel-ids'
import { ChannelErrorType, isVoiceType, SubChannelBizType } from '#common/channel-kinds'
import type { ApiEnvelope } from '#common/webapi/types'
import { notify } from '../components/ToastHost/notify'
import { getSidByTopicId } from '../im/ids'
import { TimServices } from '../im/tim-services'
import { defaultLogger } from '../log/page-log'
import { getSingleInstance } from '../services/service-look-up'
import { Service } from '../signin/service-base'
import { userHttp } from '../webapi/http'
import { answerIn, askingAnew } from '../webapi/replies'
import { dataOf, read, toasts } from './channel-api'
import { CommonServices } from './common-services'
import { type FirstChannelInfo, firstChannelsSlice, selectFirstChannelById } from './first-channels'
import {
  type ChannelIdentity,
  toggleFirstChannelIdentityLoading,
  upsertManyChannelIdentity,
  upsertManyFirstChannelIdentity,
} from './identity-groups/channel-identities'
import { joinChannel } from './joining/join-channel'
import { askLasting, readLasting } from './lasting-reads'
import { lv1ChannelPageSize } from './limits'
import { type MyFirstChannelInfo, multiUserSlice } from './me/multi-user'
import { selectAllForMyFirstChannel } from './me/my-user-data'
import { PermissionServices } from './me/permission-services'
import { configSlice } from './notify/channel-config'
import { NotifyConfigService } from './notify/notify-config-service'
import { selectSecondChannelIdsByFid } from './rooms/groups'
import { SubChannelListServices } from './rooms/sub-channel-list-services'
import { type ListedGroup, SubChannelService } from './rooms/sub-channel-service'
import { selectRoomOwners } from './rooms/sub-channel-views'
import {
  ownerOf,
  type SecondChannelInfo,
  selectSubChannelInfoById,
  subChannelSlice,
} from './rooms/sub-channels'

interface Page {
  records?: FirstChannelInfo[]
  total?: number
}

interface BasicInfo {
  firstChannelId: number
  firstChannelName?: string
}

interface RoomList {
  firstChannelId?: number
  userSecondChannelList?: ListedGroup[]
}

/** What the list of rooms says nothing of: to-dos, lotteries, who talks there. */
interface Extras {
  secondIdToExtInfoMap?: Record<number, Partial<SecondChannelInfo>>
}

const ROOMS = 'v3/second/secondChannelList'
const EXTRAS = 'v3/second/secondChannelListExtInfo'
/** Milliseconds. The rooms wait no longer for them. */
const EXTRAS_PATIENCE = 2000
const DISSOLVED = 2

const isPostKind = (kind = 0) => kind >= SubChannelBizType.vebo && kind <= SubChannelBizType.diyPost

/** Loads the user's channels into the store, and changes them. */
export class ChannelServices extends Service {
  readonly #timServices = getSingleInstance(TimServices)
  readonly #permissionServices = getSingleInstance(PermissionServices)
  readonly #commonServices = getSingleInstance(CommonServices)
  readonly #subChannelService = getSingleInstance(SubChannelService)
  readonly #notifyConfig = getSingleInstance(NotifyConfigService)
  readonly #subChannelList = getSingleInstance(SubChannelListServices)
  readonly #roomLoads = new Map<string, Promise<ApiEnvelope | undefined>>()
  /** The channel whose rooms don't come, which its user has been told. */
  #toldOf: number | undefined

  joinChannel = joinChannel

  /**
   * A page of the joined channels. "update" puts it first, "push" goes on behind what is known. Gives
   * the ids that the page names, and nothing after a failure, which changes nothing.
   */
  async getLv1ChannelList(
    currentFirstChannelId = -1,
    mode: 'update' | 'push' = 'update',
    page = 1,
    size = lv1ChannelPageSize,
    refresh = false,
  ): Promise<{ total: number; ids: number[] } | undefined> {
    const uid = this.currentUid
    const open = currentFirstChannelId ? { curFirstChannelId: currentFirstChannelId } : {}
    const params = { current: page, size, ...open, ...askingAnew(refresh) }
    const reply = await read<Page>('v3/first/list', params)
    if (reply?.error !== 0 || uid !== this.currentUid) return undefined
    const records = (reply.data?.records ?? []).filter(({ id }) => !this.#isDissolved(id))
    const ids = records.map(({ id }) => Number(id))
    const total = reply.data?.total ?? 0
    const { actions } = multiUserSlice
    const addPage = mode === 'push' ? actions.appendFirstChannelIDs : actions.unshiftFirstChannelIDs
    this.dispatch(addPage({ uid, ids }))
    const firstChannels = ids.map((firstChannelID) => ({ firstChannelID }))
    this.dispatch(actions.updateManyForUserFirstChannels({ uid, firstChannels }))
    this.dispatch(firstChannelsSlice.actions.upsertFirstChannels(records))
    this.#timServices.getAnyObservable('FIRST_CHANNEL_LIST_UPDATED').next(records)
    return { total, ids }
  }

  /** Answers what the server says: 0, or what is wrong. A channel that is gone leaves the side bar. */
  async getLv1ChannelInfo(firstChannelId: number, refresh = false): Promise<number | undefined> {
    const uid = this.currentUid
    const params = { firstChannelId, ...askingAnew(refresh) }
    const reply = await read<BasicInfo>('v3/first/basicInfo', params)
    if (uid !== this.currentUid) return undefined
    const { inExistence } = ChannelErrorType
    // An answer from before its end would bring a dissolved one back.
    const isGone = reply?.error === inExistence || this.#isDissolved(firstChannelId)
    if (reply && this.#isOpen(firstChannelId)) {
      if (isGone) this.#commonServices.detailError()
      else this.#commonServices.detailOk()
    }
    if (isGone) {
      this.dropDissolved(firstChannelId)
      return inExistence
    }
    if (reply?.error !== 0 || !reply.data) {
      defaultLogger.error('request first/basicInfo error: ', reply?.msg || '请求失败')
      return answerIn(reply)?.error
    }
    const { firstChannelId: own, firstChannelName: name, ...fields } = reply.data
    const id = toSafeChannelId(own)
    if (!id) return reply.error
    this.updateFirstChannelInfo(id, { ...fields, ...(name !== undefined && { name }) })
    this.dispatch(
      multiUserSlice.actions.tryUnshiftOneIntoFirstChannelIDs({ uid, firstChannelId: id }),
    )
    return reply.error
  }

  /** Its rooms, as soon as they are there: whoever needs them meanwhile waits for the same answer. */
  loadRooms(firstChannelId: number): Promise<ApiEnvelope | undefined> {
    const key = `${this.currentUid}/${firstChannelId}`
    const load =
      this.#roomLoads.get(key) ??
      this.getLv2ChannelList(firstChannelId).finally(() => this.#roomLoads.delete(key))
    this.#roomLoads.set(key, load)
    return load
  }

  /**
   * The channel's groups and sub-channels. They show without their extras, which may come later.
   * Nothing where there is no answer.
   */
  async getLv2ChannelList(
    firstChannelId: number,
    refresh = false,
  ): Promise<ApiEnvelope | undefined> {
    const uid = this.currentUid
    const ask = async () => {
      const replies = await Promise.all([
        read<RoomList>(ROOMS, { firstChannelId, ...askingAnew(refresh) }),
        read<Extras>(EXTRAS, { firstChannelId }, { options: { timeout: EXTRAS_PATIENCE } }),
      ])
      return answerIn(replies[0]) || !refresh ? replies : undefined
    }
    // Whoever opens the channel goes on asking himself.
    const replies = await (refresh ? askLasting(ROOMS, { firstChannelId }, ask) : ask())
    if (!replies) return undefined
    const [reply, extras] = replies
    if (uid !== this.currentUid) return reply
    if (reply?.error !== 0 || !reply.data) {
      const text = reply?.msg || '请求失败'
      // Where the whole channel is gone, its place says so.
      const isGone = reply?.error === ChannelErrorType.inExistence
      if (this.#isOpen(firstChannelId) && !isGone && this.#toldOf !== firstChannelId) {
        this.#toldOf = firstChannelId
        notify('info', text)
      }
      return reply
    }
    this.#toldOf = undefined
    const id = Number(reply.data.firstChannelId ?? firstChannelId)
    const groups = reply.data.userSecondChannelList ?? []
    this.notifyChannelChanged(id, groups)
    const extrasById = extras?.data?.secondIdToExtInfoMap ?? {}
    this.#subChannelService.updateSubChannelInfo(id, groups, extrasById)
    this.updateOneForUserFirstChannel(id, { secondChannelReady: true })
    if (!answerIn(extras)) this.#loadExtras(id)
    this.getLv2ManageMergeData(id, refresh)
    // What waits in a room that is linked in is counted with the channel that owns it.
    const owners = selectRoomOwners(this.getState(), id)
    for (const owner of owners) this.#timServices.updateChannelMessageCount(owner)
    return reply
  }

  async #loadExtras(firstChannelId: number) {
    const extras = await dataOf(readLasting<Extras>(EXTRAS, { firstChannelId }))
    const records = Object.entries(extras?.secondIdToExtInfoMap ?? {})
    this.dispatch(
      subChannelSlice.actions.upsertManySubChannel(
        records.map(([id, record]) => ({ ...record, secondChannelId: Number(id) })),
      ),
    )
  }

  async getLv2ManageMergeData(firstChannelId: number, refresh = false): Promise<boolean> {
    this.#notifyConfig.updateChannelNotifyStateByFirstChannelID(firstChannelId)
    const reply = await readLasting<{
      secondChannelManageData?: Record<number, Partial<SecondChannelInfo>>
    }>('v3/first/secondChannelManageData', { firstChannelId, ...askingAnew(refresh) })
    if (reply?.error !== 0) return false
    const records = Object.entries(reply.data?.secondChannelManageData ?? {})
    this.dispatch(
      subChannelSlice.actions.upsertManySubChannel(
        records.map(([id, { notifyStatus: _, ...record }]) => ({
          ...record,
          secondChannelId: Number(id),
        })),
      ),
    )
    return true
  }

  /** Gives the answer, if there is one. */
  async getLv1IdentityGroupAll(
    firstChannelId: number,
    refresh = false,
  ): Promise<ApiEnvelope | undefined> {
    this.dispatch(toggleFirstChannelIdentityLoading(true))
    const params = { firstChannelId, ...askingAnew(refresh) }
    const reply = await read<ChannelIdentity[]>('v3/first/identityGroup/all', params)
    const groups = reply?.error === 0 && reply.data
    if (Array.isArray(groups)) this.dispatch(upsertManyFirstChannelIdentity(groups))
    this.dispatch(toggleFirstChannelIdentityLoading(false))
    return answerIn(reply)
  }

  async getLv2IdentityGroupAll(secondChannelId: number, refresh = false): Promise<void> {
    const params = { secondChannelId, ...askingAnew(refresh) }
    const path = 'v3/second/identityGroup/all'
    const ask = async () => answerIn(await read<ChannelIdentity[]>(path, params))
    const groups = await dataOf(askLasting(path, { secondChannelId }, ask))
    if (Array.isArray(groups)) this.dispatch(upsertManyChannelIdentity(groups))
  }

  /** When somebody last posted, by sub-channel. */
  async getSubChannelMessageUnread(firstChannelId: number): Promise<void> {
    const rooms = await dataOf(
      readLasting<{ secondChannelId: number; timestamp: number }[]>('first/unread', {
        firstChannelId,
      }),
    )
    if (!Array.isArray(rooms) || rooms.length === 0) return
    const times = rooms.map(({ secondChannelId, timestamp }) => [secondChannelId, timestamp])
    this.dispatch(
      multiUserSlice.actions.updatePostSubChannelTimeStamp({
        uid: this.currentUid,
        data: Object.fromEntries(times),
      }),
    )
  }

  async getReactionEmotion(): Promise<void> {
    const uid = this.currentUid
    const config = await dataOf(readLasting<{ emoList?: unknown[] }>('reaction/config/emotionList'))
    const { emoList: emotionList } = config ?? {}
    if (emotionList?.length) {
      this.dispatch(multiUserSlice.actions.updateReactionEmotion({ uid, emotionList }))
    }
  }

  markSubChannelMessageRead(firstChannelId: number, secondChannelId: number): void {
    const info = this.getSubChannelInfoByID(secondChannelId)
    const sid = getSidByTopicId(String(info?.secondChannelImTopicId ?? ''))
    if (sid) {
      if (this.#isBeingEntered(sid, info)) return
      // A room that is linked in is read where its history is.
      this.#timServices.setSubChannelMessageRead(ownerOf(info, firstChannelId), sid)
      this.#subChannelList.clearSubChannelUnreadCountStatus(sid)
    } else if (info && isPostKind(info.secondChannelBizType)) {
      this.#subChannelList.clearPostSubChannelTimeStamp(info.secondChannelId)
    }
  }

  /** Its page still has to look up what is new there, and marks it as read itself. */
  #isBeingEntered(sid: number, info: SecondChannelInfo | undefined): boolean {
    const isOpen = sid === this.#subChannelList.getCurrentSecondChannelID()
    const isFollowed = this.getState().user.myMessageHint.entities[sid]?.listeningHint
    return isOpen && !isVoiceType(info?.secondChannelType) && !isFollowed
  }

  /** Drops channels that were only visited. Without the server's list of those that stay, none go. */
  async clearNotInsideChannels(): Promise<void> {
    const uid = this.currentUid
    const reply = await read<(number | string)[]>('v3/first/roroze/whitelist')
    if (reply?.error !== 0 || uid !== this.currentUid) return
    const kept = (reply.data ?? []).map(Number)
    const isGone = ({ firstChannelID, inside, ready }: MyFirstChannelInfo) =>
      !inside && ready && !kept.includes(Number(firstChannelID))
    const gone = selectAllForMyFirstChannel(this.getState()).filter(isGone)
    this.takeOffSideBar(gone.map(({ firstChannelID }) => Number(firstChannelID)))
  }

  /** What was asked before can't bring it back. */
  dropDissolved(firstChannelId: number): void {
    this.updateFirstChannelInfo(firstChannelId, { channelCloseStatus: DISSOLVED })
    const uid = this.currentUid
    this.dispatch(multiUserSlice.actions.removeFirstChannelIDs({ uid, ids: [firstChannelId] }))
  }

  /** All of them but the open one. */
  takeOffSideBar(firstChannelIds: number[]): void {
    const ids = firstChannelIds.filter((id) => !this.#isOpen(id))
    const uid = this.currentUid
    this.dispatch(multiUserSlice.actions.removeFirstChannelIDs({ uid, ids }))
  }

  /** The tray forgets what it had to tell of sub-channels that the user may no longer see. */
  notifyChannelChanged(firstChannelId: number, groups: ListedGroup[]): void {
    const visible = new Set(
      groups.flatMap(({ secondChannelList = [] }) =>
        secondChannelList.map(({ secondChannelId }) => Number(secondChannelId)),
      ),
    )
    const removed = selectSecondChannelIdsByFid(this.getState(), firstChannelId).filter(
      (id) => !visible.has(id),
    )
    if (removed.length > 0) defaultLogger.info('子频道由可见变为不可见', removed)
    for (const id of removed) api.tray.removeMsg(String(firstChannelId), String(id)).catch(() => {})
  }

  async exitChannel(
    firstChannelId: number,
  ): Promise<{ isOk: true; msg?: undefined } | { isOk: false; msg: string }> {
    const reply = await userHttp
      .post('/japi/channel/pc/first/exit', { firstChannelId }, { options: toasts('退出频道') })
      .catch(() => undefined)
    if (!reply) notify('error', '退出频道失败')
    if (reply?.error !== 0) return { isOk: false, msg: reply?.msg ?? '' }
    this.dispatch(
      configSlice.actions.updateFirstChannelConfigByID({
        id: firstChannelId,
        changes: { inside: 0 },
      }),
    )
    this.updateOneForUserFirstChannel(firstChannelId, { inside: 0 })
    if (this.#isOpen(firstChannelId)) this.#permissionServices.setLv1PermissionData(firstChannelId)
    this.#timServices.updateChannelMessageCount(firstChannelId)
    return { isOk: true }
  }

  /** The server's measure of a text; 0 where it gives none, which its user is told. */
  async calcTextLength(str: string): Promise<number> {
    const reply = await read<{ length?: number }>('common/tool/checkStringLen', { str })
    if (reply && reply.error !== 0) notify('error', reply.msg || '网络繁忙')
    return reply?.error === 0 ? (reply.data?.length ?? 0) : 0
  }

  getFirstChannelInfo = (firstChannelId: number): FirstChannelInfo | undefined =>
    selectFirstChannelById(this.getState(), firstChannelId)

  getSubChannelInfoByID = (secondChannelId: number): SecondChannelInfo | undefined =>
    selectSubChannelInfoById(this.getState(), secondChannelId)

  updateFirstChannelInfo(id: number, changes: Partial<FirstChannelInfo>): void {
    this.dispatch(firstChannelsSlice.actions.upsertFirstChannelInfo({ ...changes, id }))
  }

  updateSecondChannelInfo(secondChannelId: number, changes: Partial<SecondChannelInfo>): void {
    this.dispatch(
      subChannelSlice.actions.upsertOneSecondChannelInfo({ ...changes, secondChannelId }),
    )
  }

  updateOneForUserFirstChannel(firstChannelID: number, changes: Partial<MyFirstChannelInfo>): void {
    const firstChannel = { ...changes, firstChannelID }
    const uid = this.currentUid
    this.dispatch(multiUserSlice.actions.upsertOneForUserFirstChannel({ uid, firstChannel }))
  }

  #isDissolved = (firstChannelId: number) =>
    this.getFirstChannelInfo(firstChannelId)?.channelCloseStatus === DISSOLVED

  #isOpen = (firstChannelId: number) =>
    this.getState().common.channel.firstChannelId === firstChannelId
}
