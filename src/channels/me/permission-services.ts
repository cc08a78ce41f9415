import type { Subject } from 'rxjs'
import { toSafeChannelId } from '#common/channel-ids'
import type { SubChannelType } from '#common/channel-kinds'
import type { ApiEnvelope, RequestOptions } from '#common/webapi/types'
import { LatestLoad } from '../../services/latest-load'
import { getSingleInstance } from '../../services/service-look-up'
import { StreamServices } from '../../services/streams'
import { Service } from '../../signin/service-base'
import { startAppListening } from '../../store/app-store'
import { userLeft } from '../../store/per-user'
import { answerIn, askingAnew, hasSucceeded } from '../../webapi/replies'
import { read } from '../channel-api'
import { type Id, multiUserSlice } from './multi-user'
import { permissionSlice } from './permissions'

/** The user's standing in a sub-channel. */
export interface Lv2PermissionInfo {
  permissionList?: string[]
  identityList?: unknown[]
  highestIdentityGroupId?: Id
  highestIdentityGroupType?: number
  /** The first-level channel that the sub-channel belongs to. */
  extFirstChannelId?: Id
  inside?: number
  isOwner?: number
  needPassword?: number
  secondChannelType?: SubChannelType
  /** 1 where the native IM client serves the channel. */
  imType?: number
  slowSpeedMode?: number
  slowSpeedLimitTime?: number
  slowSpeedModePlaceHolder?: string
  robotCmd?: Record<string, unknown>
  robotMsgMergeTime?: number
  showTagList?: unknown[]
}

declare module '../../services/stream-names' {
  interface Streams {
    /** The visited sub-channel's permissions, empty when they were refused. */
    UPDATE_SUB_CHANNEL_INFO: Subject<Lv2PermissionInfo>
  }
}

/** Conversations show that they wait for it. */
const patienceToTalk = { timeout: 30_000 }

type Lv1Reply = ApiEnvelope<{ firstPermissionList?: string[] }>
type Lv2Reply = ApiEnvelope<Lv2PermissionInfo>

const {
  setLv1ChannelPermissionData,
  setLv2ChannelPermissionData,
  setUserIdentityList,
  setHighestIdentityGroup,
} = permissionSlice.actions

/** What the user may do in the visited first-level channel and in the visited sub-channel. */
export class PermissionServices extends Service {
  readonly #streams = getSingleInstance(StreamServices)
  readonly #lv1Load = new LatestLoad()
  readonly #lv2Load = new LatestLoad()
  #lv1Points: readonly string[] = []
  #lv2Points: readonly string[] = []
  /** The channel and the sub-channel whose rights the store holds. */
  #lv1Holder = 0
  #lv2Holder = 0

  constructor() {
    super()
    // The store has forgotten his flags by then.
    startAppListening({ actionCreator: userLeft, effect: () => this.#forget() })
  }

  /**
   * Empty where the request fails.
   * @offered
   */
  async getLv1PermissionData(firstChannelId: number, refresh = false): Promise<string[]> {
    return toLv1Points(await this.#askLv1(firstChannelId, refresh))
  }

  /** Gives the answer, if there is one. Silence takes no right away from who has the channel open. */
  async setLv1PermissionData(
    firstChannelId: number,
    refresh = false,
  ): Promise<Lv1Reply | undefined> {
    const isWanted = this.#lv1Load.start()
    const reply = answerIn(await this.#askLv1(firstChannelId, refresh))
    if (isWanted() && (reply || this.#lv1Holder !== firstChannelId)) {
      this.#lv1Holder = firstChannelId
      this.#lv1Points = toLv1Points(reply)
      this.dispatch(setLv1ChannelPermissionData([...this.#lv1Points]))
    }
    return reply
  }

  /** Nothing where there is no answer. */
  getLv2PermissionData(
    secondChannelId: number,
    refresh = false,
    options?: RequestOptions,
  ): Promise<Lv2Reply | undefined> {
    const params = { secondChannelId, ...askingAnew(refresh) }
    return read('v3/second/permission', params, { options })
  }

  /** Without `updateStore` it only notes whether the user is a member, and the flags stay. */
  async setLv2PermissionData(
    secondChannelId: number,
    refresh = false,
    updateStore = true,
  ): Promise<Lv2Reply | undefined> {
    const uid = this.currentUid
    const isWanted = updateStore ? this.#startLv2Load() : () => false
    const reply = await this.getLv2PermissionData(secondChannelId, refresh)
    const hasAnswer = hasSucceeded(reply)
    if (hasAnswer && (isWanted() || !updateStore)) this.#noteMembership(uid, reply.data ?? {})
    if (!isWanted()) return reply
    // Silence takes no right away from who is in the room already.
    const isKept = !answerIn(reply) && this.#lv2Holder === secondChannelId
    this.#lv2Holder = secondChannelId
    if (isKept) this.#streams.getStream('UPDATE_SUB_CHANNEL_INFO_REQ').next(false)
    else this.#apply(hasAnswer ? (reply.data ?? {}) : undefined)
    return reply
  }

  /** The data, or false and why there are none. */
  async validateHasLv2Permission(
    secondChannelId: number,
  ): Promise<[Lv2PermissionInfo, ''] | [false, string]> {
    const reply = await this.getLv2PermissionData(secondChannelId, false, patienceToTalk)
    const reason = reply?.msg || '网络异常'
    return hasSucceeded(reply) ? [reply.data ?? {}, ''] : [false, reason]
  }

  /** Renews the flags of the visited sub-channel and nothing else; without an answer they stay. */
  async onlySetPremission(secondChannelId: number, refresh = false): Promise<void> {
    const reply = await this.getLv2PermissionData(secondChannelId, refresh)
    const visited = this.getState().common.channel.secondChannelId
    if (!hasSucceeded(reply) || secondChannelId !== visited) return
    this.#setLv2Points(toPoints(reply.data?.permissionList))
  }

  /** @offered */
  refreshAllPermissionData(firstChannelId: number, secondChannelId: number, refresh = false): void {
    this.setLv1PermissionData(firstChannelId, refresh)
    this.setLv2PermissionData(secondChannelId, refresh)
  }

  /**
   * Whether the server has granted this point, or one of several that are separated by commas.
   * @offered
   */
  check(point: string): boolean {
    const granted = [...this.#lv1Points, ...this.#lv2Points]
    return typeof point === 'string' && point.split(',').some((each) => granted.includes(each))
  }

  #askLv1(firstChannelId: number, refresh: boolean): Promise<Lv1Reply | undefined> {
    return read('v3/first/permission', { firstChannelId, ...askingAnew(refresh) })
  }

  #startLv2Load(): () => boolean {
    this.#streams.getStream('UPDATE_SUB_CHANNEL_INFO_REQ').next(undefined)
    return this.#lv2Load.start()
  }

  #noteMembership(uid: Id, { extFirstChannelId, inside, isOwner }: Lv2PermissionInfo): void {
    const firstChannel = { firstChannelID: toSafeChannelId(extFirstChannelId), inside, isOwner }
    this.dispatch(multiUserSlice.actions.upsertOneForUserFirstChannel({ uid, firstChannel }))
  }

  /** Without data, whoever shows the sub-channel learns that there are none. */
  #apply(data?: Lv2PermissionInfo): void {
    this.#streams.getStream('UPDATE_SUB_CHANNEL_INFO').next(data ?? {})
    if (!data) this.#streams.getStream('UPDATE_SUB_CHANNEL_INFO_REQ').next(false)
    if (Array.isArray(data?.permissionList)) {
      const { identityList = [], highestIdentityGroupId = '', highestIdentityGroupType = 0 } = data
      const highest = {
        groupId: String(highestIdentityGroupId),
        groupType: highestIdentityGroupType,
      }
      this.dispatch(setUserIdentityList(identityList))
      this.dispatch(setHighestIdentityGroup(highest))
    }
    this.#setLv2Points(toPoints(data?.permissionList))
  }

  #setLv2Points(points: string[]): void {
    this.#lv2Points = points
    this.dispatch(setLv2ChannelPermissionData(points))
  }

  #forget(): void {
    this.#lv1Load.end()
    this.#lv2Load.end()
    this.#lv1Points = []
    this.#lv2Points = []
    this.#lv1Holder = 0
    this.#lv2Holder = 0
  }
}

const toPoints = (points: unknown): string[] => (Array.isArray(points) ? points : [])

const toLv1Points = (reply: Lv1Reply | undefined) =>
  toPoints(hasSucceeded(reply) ? reply.data?.firstPermissionList : undefined)
