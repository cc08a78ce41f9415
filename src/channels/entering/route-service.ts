import { delay } from 'es-toolkit'
import { isChannelId } from '#common/channel-ids'
import { ChannelErrorType, isLiveType, isVoiceType } from '#common/channel-kinds'
import type { ApiEnvelope } from '#common/webapi/types'
import { notify } from '../../components/ToastHost/notify'
import { getIsDebug } from '../../log/page-log'
import { appNavigate } from '../../services/navigation'
import { BizRouteError, ChannelRouteError } from '../../services/route-errors'
import { getSingleInstance } from '../../services/service-look-up'
import { StreamServices } from '../../services/streams'
import { Service } from '../../signin/service-base'
import { answerIn } from '../../webapi/replies'
import { read, recordOf } from '../channel-api'
import { ChannelServices } from '../channel-services'
import { selectFirstChannelById } from '../first-channels'
import { multiUserSlice } from '../me/multi-user'
import {
  selectByIdForMyFirstChannel,
  selectJoinedFirstChannelIds,
  selectMyDefaultSubChannel,
  selectMyLastestVisibleChannel,
} from '../me/my-user-data'
import { PermissionServices } from '../me/permission-services'
import { selectSecondChannelIdsByFid } from '../rooms/groups'
import { selectOneSecondChannelIdByFirstChannelID } from '../rooms/sub-channel-views'
import { type Place, placeNow, readPlace } from '../visit/place'
import { channelSlice } from '../visit/visited-channel'
import { explainDeletion, explainRefusal, type RefusedEntry } from './refused-entry'
import { RoomPasswords } from './room-passwords'
import { type EnteredRoom, roomPorts } from './room-ports'

type Id = number | string

/** Milliseconds that the list of rooms may take. */
const PATIENCE = 1500

/** Leads to channels and into their rooms. Whatever comes late changes nothing: the newest choice wins. */
export class RouteService extends Service {
  readonly #channelServices = getSingleInstance(ChannelServices)
  readonly #permissionServices = getSingleInstance(PermissionServices)
  readonly #passwords = new RoomPasswords()
  /** Where the user goes back to from a door that stays shut. */
  #lastEntered: Place | undefined
  #shutRoom: number | undefined

  constructor() {
    super()
    const streams = getSingleInstance(StreamServices)
    streams.subscribe('EXIT_SUB_CHANNEL_HANDLE', (id) => {
      if (Number(id)) this.leaveSubChannel(id)
    })
    streams.subscribe('RELOAD_CHANNEL', ({ firstChannelId, secondChannelId }) => {
      if (isChannelId(secondChannelId)) this.jumpToChannel(firstChannelId, secondChannelId)
      else if (isChannelId(firstChannelId)) this.jumpFirstChannel(firstChannelId)
    })
    if (getIsDebug()) Object.assign(globalThis, { _routerService: this })
  }

  jumpToChannel(firstChannelId: Id, secondChannelId?: Id, source: Id = ''): void {
    if (!isChannelId(firstChannelId)) {
      notify('warning', '频道不存在')
      return
    }
    const room = isChannelId(secondChannelId) ? { secondChannelId: Number(secondChannelId) } : {}
    this.dispatch(
      channelSlice.actions.willEnterChannel({ firstChannelId: Number(firstChannelId), ...room }),
    )
    const path = isChannelId(secondChannelId) ? `/${secondChannelId}` : ''
    appNavigate(`/channel/${firstChannelId}${path}?source=${source}`)
  }

  /** Opens a channel where the user left it. */
  jumpFirstChannel(firstChannelId: Id, source?: Id): void {
    const state = this.getState()
    const visited = selectMyLastestVisibleChannel(state, firstChannelId)
    if (isChannelId(visited)) this.jumpToChannel(firstChannelId, visited, source)
    else {
      const room = selectMyDefaultSubChannel(state, firstChannelId)
      this.jumpToChannel(firstChannelId, room, source)
    }
  }

  /**
   * The same for the first channel of the side bar.
   * @offered
   */
  jumpDefaultMainChannel(): void {
    const [first] = selectJoinedFirstChannelIds(this.getState())
    if (first) this.jumpFirstChannel(first)
  }

  /** Leads on to the room that a channel opens with. Fails where the servers give no answer. */
  async jumpDefaultChannel(firstChannelId: Id, signal?: AbortSignal): Promise<boolean> {
    const fid = Number(firstChannelId)
    const isStillThere = placeNow()
    const sid = await this.#findDefaultRoom(fid)
    if (signal?.aborted || !isStillThere() || !isChannelId(sid)) return false
    if (this.#isOpen(Number(sid))) return false
    this.jumpToChannel(fid, sid)
    return true
  }

  /** For a room that is gone or stays shut: it won't be opened again by itself. */
  async leaveSubChannel(firstChannelId: Id): Promise<void> {
    const uid = this.currentUid
    const isStillThere = placeNow()
    this.#lastEntered = undefined
    this.dispatch(
      multiUserSlice.actions.removeOneFromDefaultSubChannels({
        uid,
        firstChannelID: firstChannelId,
      }),
    )
    if (await this.jumpDefaultChannel(firstChannelId).catch(() => false)) return
    const state = this.getState()
    const isLoaded = selectFirstChannelById(state, Number(firstChannelId))?.secondChannelGroupIds
    const rooms = selectSecondChannelIdsByFid(state, Number(firstChannelId))
    // It was the last one: only the channel itself is left.
    if (isLoaded && rooms.length === 0 && isStillThere()) this.jumpToChannel(firstChannelId)
  }

  /** Whether the open room didn't let its user in: he may try again. */
  isShut = (secondChannelId: number): boolean => secondChannelId === this.#shutRoom

  /** The entry into a room, from its address to its newest messages. */
  async channelPreloadWhenEnter(
    firstChannelId: number,
    secondChannelId: number,
    onReset: () => void,
    signal: AbortSignal,
  ): Promise<true> {
    this.#shutRoom = undefined
    onReset()
    try {
      return await this.#enter(firstChannelId, secondChannelId, signal)
    } catch (failure) {
      if (!signal.aborted) this.#shutRoom = secondChannelId
      throw failure
    }
  }

  async #enter(
    firstChannelId: number,
    secondChannelId: number,
    signal: AbortSignal,
  ): Promise<true> {
    const isOpen = this.#isOpen(secondChannelId)
    const reply = await this.#permissionServices.setLv2PermissionData(
      secondChannelId,
      false,
      isOpen,
    )
    if (signal.aborted) return true
    const answer = answerIn(reply)
    if (answer && answer.error !== 0) {
      this.enterSubChannelErrorHandle(firstChannelId, secondChannelId, answer, signal)
      throw new ChannelRouteError(answer.error, answer.msg)
    }
    if (!answer?.data) {
      const ask = () => this.#permissionServices.getLv2PermissionData(secondChannelId)
      throw new ChannelRouteError(1, reply?.msg || '获取频道权限失败', {
        isMended: async () => answerIn(await ask()) !== undefined,
      })
    }

    const room: EnteredRoom = { firstChannelId, secondChannelId, permissions: answer.data }
    if (answer.data.needPassword && !(await this.#passDoor(room, signal))) return true
    this.#remember(room)
    this.#channelServices.getLv2IdentityGroupAll(secondChannelId)
    await roomPorts.openHistory(room, signal)
    return true
  }

  /** Also for a voice connection to a room that isn't open. */
  async enterPasswordSubChannelHandle(
    firstChannelId: number,
    secondChannelId: number,
    isVoice: boolean,
    signal?: AbortSignal,
  ): Promise<boolean> {
    const options = signal ? { isVoice, signal } : { isVoice }
    const answer = await this.#passwords.enter(secondChannelId, options)
    if (answer === 'typed' && isVoice) {
      roomPorts.voicePasswordAccepted(firstChannelId, secondChannelId)
    }
    return answer !== false
  }

  /** Says why a room can't be entered, and leads away from it where it is open. */
  enterSubChannelErrorHandle(
    firstChannelId: number,
    secondChannelId: number,
    { error, msg }: Pick<RefusedEntry, 'error' | 'msg'>,
    signal?: AbortSignal,
  ): void {
    explainRefusal({
      firstChannelId,
      secondChannelId,
      error,
      msg,
      signal,
      loadRooms: () => this.#channelServices.loadRooms(firstChannelId),
      isChannelGone: async () =>
        (await this.#channelServices.getLv1ChannelInfo(firstChannelId, true)) ===
        ChannelErrorType.inExistence,
      join: (id) => this.#channelServices.joinChannel(id),
      enter: () => this.jumpToChannel(firstChannelId, secondChannelId),
      leave: () => this.leaveSubChannel(firstChannelId),
    })
  }

  /**
   * Whether a channel has the room, which its user is told if not. While nobody can say, it has.
   * @offered
   */
  async judgeSecondChannelExists(firstChannelId: number, secondChannelId: number) {
    const isPlace = isChannelId(firstChannelId) && isChannelId(secondChannelId)
    const isListed = () =>
      selectSecondChannelIdsByFid(this.getState(), firstChannelId).includes(secondChannelId)
    const exists =
      isPlace && (!(await this.waitSecondChannelListReady(firstChannelId)) || isListed())
    if (!exists) explainDeletion(secondChannelId, () => {})
    return exists
  }

  /** Whether the list of a channel's rooms is there, or comes soon. */
  async waitSecondChannelListReady(firstChannelId: number): Promise<boolean> {
    const channel = selectByIdForMyFirstChannel(this.getState(), firstChannelId)
    if (!firstChannelId || channel?.secondChannelReady) return true
    const rooms = this.#channelServices.loadRooms(firstChannelId)
    const reply = await Promise.race([rooms, delay(PATIENCE)])
    return reply?.error === 0
  }

  async #passDoor(
    { firstChannelId, secondChannelId, permissions }: EnteredRoom,
    signal: AbortSignal,
  ): Promise<boolean> {
    const isVoice = isVoiceType(permissions.secondChannelType)
    const isIn = await this.enterPasswordSubChannelHandle(
      firstChannelId,
      secondChannelId,
      isVoice,
      signal,
    )
    if (signal.aborted) return false
    if (isIn) return true
    const back = this.#lastEntered
    this.#lastEntered = undefined
    if (back?.firstChannelId === firstChannelId && back.secondChannelId !== secondChannelId) {
      this.jumpToChannel(firstChannelId, back.secondChannelId)
    } else this.leaveSubChannel(firstChannelId)
    throw new ChannelRouteError(0, '您没有权限访问此频道')
  }

  #remember({ firstChannelId, secondChannelId, permissions }: EnteredRoom) {
    const visit = {
      uid: this.currentUid,
      firstChannelID: firstChannelId,
      secondChannelID: secondChannelId,
    }
    const { actions } = multiUserSlice
    this.dispatch(actions.recordLastestChannelBrowerHistoryForJoinedChannel(visit))
    const { secondChannelType: type } = permissions
    if (!isVoiceType(type) && !isLiveType(type)) {
      this.dispatch(actions.updateDefaultSubChannelCaches(visit))
    }
    this.#lastEntered = { firstChannelId, secondChannelId }
  }

  async #findDefaultRoom(fid: number): Promise<Id | undefined> {
    const known = selectMyDefaultSubChannel(this.getState(), fid)
    if (isChannelId(known)) return known
    const ask = () =>
      read<{ secondChannelId?: Id } | string>('first/defaultSecondChannel', { firstChannelId: fid })
    const reply = await answerOf(ask)
    const chosen = reply.error === 0 ? recordOf(reply.data)?.secondChannelId : undefined
    if (isChannelId(chosen)) return chosen
    // On a first visit the list of rooms is still on its way.
    if (!selectFirstChannelById(this.getState(), fid)?.secondChannelGroupIds) {
      const askForRooms = () => this.#channelServices.loadRooms(fid)
      const rooms = await answerOf(askForRooms)
      const isMended = async () => answerIn(await askForRooms()) !== undefined
      const remedy = answerIn(rooms) ? {} : { isMended }
      if (rooms.error !== 0) throw new BizRouteError(rooms.error, toReason(rooms), remedy)
    }
    return selectOneSecondChannelIdByFirstChannelID(this.getState(), fid)
  }

  #isOpen = (secondChannelId: number) => readPlace().secondChannelId === secondChannelId
}

/** Of a request that a route can't do without: its failure goes on by itself once there is an answer. */
async function answerOf<Answer>(ask: () => Promise<Answer | undefined>): Promise<Answer> {
  const answer = await ask()
  if (answer !== undefined) return answer
  const isMended = async () => (await ask()) !== undefined
  throw new BizRouteError(1, '网络异常，请稍后再试', { isMended })
}

const toReason = ({ error, msg }: Pick<ApiEnvelope, 'error' | 'msg'>) =>
  error === ChannelErrorType.inExistence ? '频道不存在' : msg
