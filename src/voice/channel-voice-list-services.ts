import { keyBy, mapValues, uniq } from 'es-toolkit'
import { CommonServices } from '../channels/common-services'
import { getSingleInstance } from '../services/service-look-up'
import { selectLoginUserId } from '../signin/my-user-info'
import { Service } from '../signin/service-base'
import { startAppListening } from '../store/app-store'
import { channelNicknameChanged } from '../store/page-actions'
import { keepTrying } from '../timing/keep-trying'
import { answerIn } from '../webapi/replies'
import { followListNotices } from './list-notices'
import { isOfRoom, type VoiceNotice } from './room-notices'
import { type SentPerson, toConnectedUser, toVoiceMember } from './sent-person'
import { voiceChannelControlPanelSlice } from './voice-connection'
import { voiceCornerMenuSlice } from './voice-corner-menu'
import { type VoiceMember, voiceContentSlice } from './voice-room'
import { requestVoiceInfo, type VoiceRoomInfo } from './voice-room-requests'
import { SpeakStatus, VoiceMode } from './voice-settings'
import { ZVRTC } from './zv-rtc'

const { actions } = voiceContentSlice

interface Ids {
  firstChannelId: number
  secondChannelId: number
}

interface Load {
  withChannelInfo: boolean
  /** Somebody has asked for it since. */
  isOutdated: boolean
}

const NOWHERE: Ids = { firstChannelId: -1, secondChannelId: -1 }

/** Who is in the voice room that the user looks at. He may be talking in another one. */
export class ChannelVoiceListServices extends Service {
  #room = NOWHERE
  #load: Load | undefined
  /** Goes on as long as nobody answers. */
  #endRetries: (() => void) | undefined

  constructor() {
    super()
    followListNotices(this)
    const hasMicrophone = (isOpen: boolean) => (event: { uid: number }) =>
      this.change([event.uid], {
        voiceStatus: Number(isOpen),
        ...(isOpen && { lastUnMuteTime: Date.now() }),
      })
    ZVRTC.subscribe('remote-user-unmute', hasMicrophone(true))
    ZVRTC.subscribe('remote-user-mute', hasMicrophone(false))
    startAppListening({
      predicate: (_action, now, before) => now.common.sound !== before.common.sound,
      effect: () => this.#showOwnMicrophone(),
    })
    // Also to none: then his own name shows again.
    startAppListening({
      actionCreator: channelNicknameChanged,
      effect: ({ payload: { uid = 0, firstChannelId, channelNickname = '' } }) => {
        if (firstChannelId === this.#room.firstChannelId) this.change([uid], { channelNickname })
      },
    })
  }

  get room(): Readonly<Ids> {
    return this.#room
  }

  /** The user opens this room. */
  async init(room: Ids): Promise<void> {
    this.unmount()
    this.#room = room
    this.dispatch(actions.initVoiceDataWithOutTime())
    this.dispatch(voiceCornerMenuSlice.actions.setVoiceMode(VoiceMode.free))
    await this.getFirstChannelList(true)
  }

  unmount(): void {
    this.#room = NOWHERE
    this.#load = undefined
    this.#stopRetries()
  }

  channelFilter = (notice: VoiceNotice): boolean => isOfRoom(notice, this.#room.secondChannelId)

  /** One request at a time: who asks meanwhile gets another one afterwards. */
  async getFirstChannelList(withChannelInfo = false): Promise<void> {
    const { firstChannelId, secondChannelId } = this.#room
    if (this.#room === NOWHERE) return
    if (this.#load) {
      this.#load.isOutdated = true
      this.#load.withChannelInfo ||= withChannelInfo
      return
    }
    const load: Load = { withChannelInfo, isOutdated: false }
    this.#load = load
    this.dispatch(actions.updateVoiceData({ isRequesting: true }))
    const reply = await requestVoiceInfo(firstChannelId, secondChannelId).then(
      answerIn,
      () => undefined,
    )
    if (this.#load !== load) return
    this.#load = undefined
    if (reply?.error === 0) this.#take(reply.data ?? {}, load)
    this.dispatch(actions.updateVoiceData({ isRequesting: false, isUnanswered: !reply }))
    if (!reply) {
      this.#endRetries ??= keepTrying(() => this.getFirstChannelList(true))
      return
    }
    this.#stopRetries()
    if (load.isOutdated) await this.getFirstChannelList(load.withChannelInfo)
  }

  #stopRetries() {
    this.#endRetries?.()
    this.#endRetries = undefined
  }

  get stage(): readonly number[] {
    return this.getState().voiceContentStore.userList.map(Number)
  }

  setStage(uids: readonly number[]): void {
    // An answer that is on its way may be older than this.
    if (this.#load) this.#load.isOutdated = true
    this.dispatch(actions.updateVoiceList(uniq(uids)))
  }

  /** Takes over what the server tells of these people. */
  meet(people: readonly SentPerson[]): void {
    const known = this.getState().voiceContentStore.userInfo
    const members = people.map((person) => toVoiceMember(person, known[Number(person.uid)]))
    this.dispatch(actions.updateUserInfo(keyBy(members, ({ uid }) => Number(uid))))
    getSingleInstance(CommonServices).updateUserProp(
      members.flatMap(({ hashid, nickname: nick, uid, avatar, channelNickname }) =>
        hashid ? [{ hashUid: String(hashid), nick, uid, avatar, channelNickname }] : [],
      ),
    )
  }

  /** Of those who are known. */
  change(uids: readonly (number | string)[], changes: Partial<VoiceMember>): void {
    const byUid = mapValues(keyBy(uids, Number), () => changes)
    this.dispatch(actions.safeUpdateManyUserInfo({ changes: byUid }))
  }

  #take(
    { voiceUserInfo, mode = VoiceMode.free, ...channelInfo }: VoiceRoomInfo,
    { withChannelInfo }: Load,
  ) {
    const people = voiceUserInfo?.userInfos ?? []
    this.meet(people)
    this.setStage(people.filter(({ isOnWheat }) => isOnWheat).map(({ uid }) => Number(uid)))
    if (withChannelInfo) this.dispatch(actions.updateChallenInfo(channelInfo))
    const { keepConnectUsers, upsertManyConnectUsers } = voiceChannelControlPanelSlice.actions
    const sid = this.#room.secondChannelId
    this.dispatch(keepConnectUsers({ sid, uids: people.map(({ uid }) => Number(uid)) }))
    this.dispatch(upsertManyConnectUsers({ sid, users: people.map(toConnectedUser) }))
    this.dispatch(voiceCornerMenuSlice.actions.setVoiceMode(mode))
  }

  /** The user's own card follows his switches at once. */
  #showOwnMicrophone() {
    const { sound } = this.getState().common
    const me = Number(selectLoginUserId(this.getState()))
    const card = this.getState().voiceContentStore.userInfo[me]
    const isOpen = !SILENT.includes(sound.speakStatus) && sound.loundnessInStatus
    if (card && card.voiceStatus !== Number(isOpen))
      this.change([me], { voiceStatus: Number(isOpen) })
  }
}

const SILENT: SpeakStatus[] = [SpeakStatus.闭麦, SpeakStatus.被禁言, SpeakStatus.没有说话权]
