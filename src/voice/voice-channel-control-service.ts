import { isChannelId } from '#common/channel-ids'
import { isVoiceType } from '#common/channel-kinds'
import { CommonServices } from '../channels/common-services'
import { PermissionServices } from '../channels/me/permission-services'
import { selectSubChannelInfoById } from '../channels/rooms/sub-channels'
import { readPlace } from '../channels/visit/place'
import { modalConfirm } from '../components/ConfirmDialog/modal-confirm'
import { notify } from '../components/ToastHost/notify'
import { TimServices } from '../im/tim-services'
import { defaultLogger } from '../log/page-log'
import { LatestLoad } from '../services/latest-load'
import { getSingleInstance } from '../services/service-look-up'
import { selectLoginUser } from '../signin/my-user-info'
import { Service } from '../signin/service-base'
import { startAppListening } from '../store/app-store'
import { userLeft } from '../store/per-user'
import { ChannelVoiceListServices } from './channel-voice-list-services'
import { passEntry } from './entry-check'
import { explainJoinFailure } from './join-failure'
import { toConnectedUser } from './sent-person'
import { soundSlice } from './sound'
import { SoundManager } from './sound-manager'
import { SoundType } from './sounds'
import { whyNotToSpeak } from './speaking-right'
import { userVolumeSlice } from './user-volumes'
import {
  type ConnectRequest,
  selectVoiceChannelControl,
  voiceChannelControlPanelSlice,
} from './voice-connection'
import { voiceContentSlice } from './voice-room'
import { requestVoiceInfo, type VoiceRoomInfo } from './voice-room-requests'
import { SpeakStatus, ToggleMicStatusReason, VoiceMode } from './voice-settings'
import { ZVRTC } from './zv-rtc'

const { actions } = voiceChannelControlPanelSlice

interface Attempt {
  sid: number
  /** Ends what it asks the user. */
  questions: AbortController
  end: Promise<void>
}

/** Owns the user's one voice connection, and his own microphone and speaker in it. */
export class VoiceChannelControlService extends Service {
  readonly #list = getSingleInstance(ChannelVoiceListServices)
  readonly #sounds = getSingleInstance(SoundManager)
  readonly #tim = getSingleInstance(TimServices)
  #attempt: Attempt | undefined
  /** What belongs to an earlier connection comes too late. */
  readonly #connection = new LatestLoad()
  #lastJoin: Promise<unknown> = Promise.resolve()
  #closeNotice = () => {}
  #unshown: ReturnType<typeof setTimeout> | undefined

  constructor() {
    super()
    startAppListening({
      actionCreator: userLeft,
      effect: () => this.hangUp('用户退出登录或者token不存在'),
    })
    // He would be heard here without knowing: a question covers the controls, and he has gone.
    this.#tim.usedElsewhere$.subscribe(() => this.hangUp('用户在其他电脑上使用频道'))
  }

  /** Completes when the attempt has ended, whatever came of it. The newest one wins. */
  connectVoiceChannel(request: ConnectRequest): Promise<void> {
    const sid = request.secondChannelID
    if (this.#attempt?.sid === sid) return this.#attempt.end
    this.#endAttempt()
    const questions = new AbortController()
    const end = this.#connect(request, questions.signal).finally(() => {
      if (this.#attempt?.questions === questions) this.#endAttempt()
    })
    this.#attempt = { sid, questions, end }
    this.dispatch(actions.setWanted(sid))
    return end
  }

  async connectCurrentVoiceChannel(): Promise<void> {
    const { firstChannelId: firstChannelID, secondChannelId: secondChannelID } = readPlace()
    if (!isChannelId(firstChannelID) || !isChannelId(secondChannelID)) return
    await this.connectVoiceChannel({ firstChannelID, secondChannelID })
  }

  /** The user wants to talk nowhere: he isn't led into another room either. */
  hangUp(reason: string): Promise<void> {
    this.#endAttempt()
    return this.disconnectVoiceChannel(reason)
  }

  /** The user doesn't want to wait any longer. If he talks in another room, he goes on there. */
  async stopConnecting(): Promise<void> {
    this.#endAttempt()
    if (this.#panel.connectStatus === 'connecting')
      await this.disconnectVoiceChannel('用户点击退出')
  }

  /** Ends the connection. The reason stands in the engine's log. */
  async disconnectVoiceChannel(reason: string, code?: number): Promise<void> {
    this.resetVoiceChannel()
    await ZVRTC.leave(reason, code)?.catch((error) => defaultLogger.warn('leave', error))
  }

  /**
   * Without a console nobody could hang up: the connection ends with it, unless another takes its
   * place at once.
   */
  keepWhileShown(): () => void {
    clearTimeout(this.#unshown)
    return () => {
      this.#unshown = setTimeout(() => {
        if (this.#attempt || this.#panel.connectStatus !== 'idle') this.hangUp('中控台组件被卸载')
      })
    }
  }

  /** For a connection whose engine has left already. */
  resetVoiceChannel(): void {
    this.#connection.end()
    const isInSight = this.isVoiceChannel()
    const { connectStatus, secondChannelID: secondChannelId } = this.#panel
    if (connectStatus === 'connected') {
      this.#sounds.soundPlay(SoundType.离开语音子频道, true)
      if (isInSight) this.#forgetChat(secondChannelId)
    }
    this.dispatch(actions.disconnect())
    this.dispatch(userVolumeSlice.actions.resetUserVolume())
    this.resetMicrophone()
    if (isInSight) this.#list.getFirstChannelList(true)
  }

  /** Outside of a room nothing keeps the microphone closed. */
  resetMicrophone(): void {
    const speakStatus = SpeakStatus.正常
    this.dispatch(soundSlice.actions.setSpeakStatus({ speakStatus, isResetMicPerm: true }))
  }

  /** Ends the connection and says why: in a dialog where the user looks at its room. */
  showConfirmLeaveChannelModal(text: string): void {
    const isInSight = this.isVoiceChannel()
    this.disconnectVoiceChannel(text)
    if (!isInSight) {
      notify('info', text)
      return
    }
    this.#closeNotice()
    this.#closeNotice = modalConfirm({ title: '提示', content: text, noCancel: true })
  }

  /** Whether the user looks at the room that he is connected to. */
  isVoiceChannel(): boolean {
    const { secondChannelID } = this.#panel
    const room = selectSubChannelInfoById(this.getState(), secondChannelID)
    return isVoiceType(room?.secondChannelType) && readPlace().secondChannelId === secondChannelID
  }

  /** Opens or closes the user's microphone, or says why he can't. */
  toggleLoundnessInStatus(status: boolean): void {
    const obstacle = whyNotToSpeak(this.getState())
    if (obstacle) {
      notify('info', obstacle)
      return
    }
    const toggleReason = ToggleMicStatusReason.手动切换
    this.dispatch(soundSlice.actions.setLoundnessInStatus({ status, toggleReason }))
    // Nobody talks without hearing the others.
    const { loundnessOutStatus } = this.getState().common.sound
    if (status && !loundnessOutStatus) this.toggleLoundnessOutStatus(true)
  }

  toggleLoundnessOutStatus(isOn: boolean): void {
    this.dispatch(soundSlice.actions.setLoundnessOutStatus(isOn))
  }

  /** The devices that the user has chosen, or the default ones where those are gone. */
  async syncDevices(): Promise<void> {
    const { inputDevice, outputDevice } = this.getState().common.sound
    const choices = [
      ZVRTC.setInputDevice(inputDevice?.deviceId),
      ZVRTC.setOutputDevice(outputDevice?.deviceId),
    ]
    await Promise.all(choices).catch((error) => defaultLogger.warn('The devices', error))
  }

  get #panel() {
    return selectVoiceChannelControl(this.getState())
  }

  /** Whoever comes back to a room that he has left sees what was written since. */
  #forgetChat(secondChannelId: number) {
    const lastVoiceEnterTime = getSingleInstance(CommonServices).serverNow()
    const visit = { secondChannelId, lastVoiceEnterTime }
    this.dispatch(voiceContentSlice.actions.setLastVoiceChannelId(visit))
  }

  #endAttempt() {
    this.#attempt?.questions.abort()
    this.#attempt = undefined
    this.dispatch(actions.setWanted(undefined))
  }

  async #connect(request: ConnectRequest, signal: AbortSignal): Promise<void> {
    const permissions = getSingleInstance(PermissionServices)
    const answer = await permissions.validateHasLv2Permission(request.secondChannelID)
    const since = performance.now()
    if (signal.aborted) return
    const [permission, refusal] = answer
    const outcome = permission ? await passEntry(request, permission, signal) : { refusal }
    if (outcome === 'declined') return
    let result: string | undefined
    if (outcome === 'welcome') result = await this.#join(request, signal)
    else {
      if (!outcome.isKnown) notify('info', outcome.refusal)
      result = `2#${outcome.refusal}`
    }
    if (result === undefined) return
    const enterLoadTime = Math.round(performance.now() - since)
    this.dispatch(actions.updateConnectDotInfo({ enterLoadTime, result }))
  }

  /** Gives what analytics are told; nothing where the user has hung up or gone on meanwhile. */
  async #join(
    { firstChannelID: fid, secondChannelID: sid }: ConnectRequest,
    signal: AbortSignal,
  ): Promise<string | undefined> {
    if (this.#panel.connectStatus !== 'idle') {
      await this.disconnectVoiceChannel('连接新的频道，断开连接')
      if (signal.aborted) return undefined
    }
    // From here on the connection's state says where he is: once he hangs up, he may try again at once.
    this.#attempt = undefined
    const isWanted = this.#connection.start()
    this.resetMicrophone()
    this.dispatch(actions.activeControlPanel({ fid, sid }))
    let failure: { text: string; reason: string } | undefined
    try {
      failure = await this.#joinEngine(fid, sid, isWanted)
    } catch (error) {
      failure = { text: '网络异常，请稍后重试', reason: reasonOf(error) }
    }
    if (!isWanted()) return undefined
    if (!failure) {
      this.syncDevices()
      return '1'
    }
    defaultLogger.error('进入语音频道失败', failure.reason)
    api.sentryCaptureException({ errorType: '连麦失败', error: failure.reason })
    this.showConfirmLeaveChannelModal(failure.text)
    return `2#${failure.reason}`
  }

  async #joinEngine(fid: number, sid: number, isWanted: () => boolean) {
    if (!(await this.#tim.waitIMReady())) {
      return { text: '网络异常，请稍后重试', reason: 'IM未连接' }
    }
    const { error, data } = await requestVoiceInfo(fid, sid)
    if (!isWanted()) return undefined
    // A refusal stops nobody: the voice service decides.
    const joinMode = this.#takeRoom(sid, (error === 0 && data) || {})
    const did = await api.getDeviceId()
    // An engine that is being left first tells those who wait for it.
    await this.#lastJoin
    if (!isWanted()) return undefined
    const { uid, nickname = '', token = '' } = selectLoginUser(this.getState())
    const joining = ZVRTC.join({
      channelId: sid,
      roomId: sid,
      tracerId: sid,
      userId: Number(uid),
      userName: nickname,
      token,
      did,
      // The user's own volumes follow once he is connected.
      audioVolumeInterval: 0,
      audioChannelMicDetectInterval: 0,
      audioMode: this.getState().common.sound.effectType,
      joinMode,
    })
    this.#lastJoin = joining
    const result = await joining
    if (result.success) return undefined
    const text = explainJoinFailure(result.data.error)
    return { text, reason: text }
  }

  /** Who is there, and how one speaks, which it gives. */
  #takeRoom(sid: number, { mode = VoiceMode.free, voiceUserInfo }: VoiceRoomInfo): VoiceMode {
    const users = voiceUserInfo?.userInfos?.map(toConnectedUser)
    this.dispatch(actions.upsertManyConnectUsers({ sid, users }))
    this.dispatch(actions.updateVoiceMode(mode))
    return mode
  }
}

/** What leaves this computer holds none of the request's own data. */
function reasonOf(error: unknown): string {
  const { name, message, code } = error as Partial<Error & { code: unknown }>
  return [name, code, message].filter(Boolean).join(' ')
}
