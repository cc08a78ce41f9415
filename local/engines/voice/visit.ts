import { delay, isEqual, sumBy } from 'es-toolkit'
import { KickType } from '#common/engines/voice'
import type { VoiceError } from '#common/voice/errors'
import { NO_ANSWER } from '../../../web-voice/manager/muting'
import { reportsOf } from '../../../web-voice/manager/quality-report'
import { get_constraints } from '../../../web-voice/media/constraints'
import type { ZvrtcStream } from '../../../web-voice/media/stream'
import { ZvrtcSDKApi } from '../../../web-voice/zvrtc-sdk-api'
import { deviceOf } from './devices'
import type { EngineLink, Orders, VisitParams } from './messages'
import { Microphone } from './microphone'

const SOUND = { audio: true, video: false }
const VOLUME_INTERVAL_MS = 200
/** The service answers long before, or is out of reach. */
const LONGEST_LEAVE_MS = 2000
const PUBLISH_FAILED = 80009
/** One of those that the application explains with "开麦失败". */
const NO_MICROPHONE = 10008
/** How often the service is asked again for what it hasn't answered. */
const REPEATS = 2

const KICKS = {
  'force-leave-channel': KickType.KT_FORCE_USER,
  'force-channel-leave-channel': KickType.KT_FORCE_CHANNEL,
  'device-change': KickType.KT_DEVICE_CHANGE,
  'channel-switch': KickType.KT_CHANNEL_SWITCH,
  'repeated-join': KickType.KT_REPEATED_JOIN,
} as const

type Settle = (success: () => void, failure: (error: VoiceError) => void) => void

const settled = (ask: Settle) => new Promise<void>((resolve, reject) => ask(resolve, reject))

/** One stay in a voice room. */
export class Visit implements Omit<Orders, 'init'> {
  readonly #params: VisitParams
  readonly #tell: EngineLink['tell']
  readonly #client
  readonly #microphone = new Microphone(() => this.#captureAgain())
  /** Fails with what went wrong. */
  readonly #connected: Promise<void>
  readonly #received = new Map<number, ZvrtcStream>()
  #own: ZvrtcStream | undefined
  /** Whether there is anything that the service has to know when the user leaves. */
  #isKnown = false
  #isJoined = false
  #hasMicrophone = false
  #isPublishing = false
  #isMutedLocally = true
  #isMuted = false
  /** Whether the service passes on what he says. */
  #isOpen = false
  #isCaptureRefused = false
  #isCapturedAgain = false
  #unmutesLeft = 0
  #microphoneId: string | undefined
  #speakerId = 'default'
  #ownVolume = 0
  #volumes = {}
  #delays: Record<string, number> = {}
  #packets = { lost: 0, all: 0 }

  constructor(params: VisitParams, tell: EngineLink['tell']) {
    this.#params = params
    this.#tell = tell
    this.#client = ZvrtcSDKApi.createClient({ servers: params.servers })
    this.#listen()
    const { appId, bizType, tracerId, uid, channelId, roomId, nickName } = params
    this.#client.setAdditionalInfo({
      nick_name: nickName,
      audio_volume_interval: VOLUME_INTERVAL_MS,
      // Whoever plugs a headset in later hears those who speak already.
      is_speaker_assumed: true,
    })
    this.#connected = settled((success, failure) =>
      this.#client.init(appId, bizType, tracerId, uid, channelId, roomId, success, (error) => {
        failure(error)
        // This can follow a success.
        this.#loseService()
      }),
    )
    // Whoever joins is told.
    this.#connected.catch(() => {})
  }

  setDid(did: string) {
    this.#client.setAdditionalInfo({ did })
  }

  async join() {
    const { channelId, uid } = this.#params
    try {
      await this.#connected
      this.#isKnown = true
      await settled((success, failure) => this.#client.join('', channelId, uid, success, failure))
    } catch (error) {
      const { err_code, err_msg } = error as VoiceError
      this.#tell('on_error', err_code, err_msg)
      return
    }
    this.#isJoined = true
    this.#tell('on_join_channel_success', channelId, uid)
    this.#follow()
  }

  async leave(reason: string) {
    const isTold = this.end(reason)
    if (this.#isKnown) await Promise.race([isTold, delay(LONGEST_LEAVE_MS)])
    this.#tell('on_leave_channel')
  }

  /** Completes once the service knows. */
  end(reason: string): Promise<void> {
    this.#microphone.capture()
    return this.#client.leave(reason)
  }

  publish(isPublishing: boolean) {
    this.#isPublishing = isPublishing
    this.#follow()
  }

  muteLocally(isMuted: boolean) {
    this.#isMutedLocally = isMuted
    this.#isCapturedAgain = false
    this.#follow()
  }

  /** The client asks the service only where that would change something. */
  mute(isMuted: boolean) {
    if (!this.#isJoined || (isMuted && this.#isMuted)) this.#answerMute(isMuted, 0)
    else if (isMuted) this.#client.muteVoice()
    else {
      // The service may do so although its answer gets lost.
      this.#isMuted = false
      this.#unmutesLeft = REPEATS
      this.#client.unMuteVoice()
    }
  }

  setMicrophone(name?: string) {
    this.#microphoneId = deviceOf('audioinput', name)
    // While the earlier default device is in use, the browser gives no other one as the default.
    this.#microphone.letGo()
    this.#follow()
  }

  setSpeaker(name?: string) {
    this.#speakerId = deviceOf('audiooutput', name) ?? 'default'
    this.#client.setAudioOutputDeviceId(this.#speakerId)
  }

  setMicrophoneVolume(volume: number) {
    this.#microphone.setVolume(volume)
  }

  setSpeakerVolume(volume: number) {
    this.#client.unmuteChannel(this.#params.channelId, volume)
  }

  setUserVolume(uid: string, volume: number) {
    this.#client.setRemoteUserAudioVolume(uid, volume)
  }

  setAudioMode(mode: number) {
    this.#client.setAudioMode(mode)
  }

  /** Sends the user's stream once he may have one, and captures only what others may hear. */
  #follow() {
    if (!this.#isJoined) return
    if (this.#isPublishing && this.#hasMicrophone && !this.#own) {
      this.#own = this.#client.createStream(SOUND)
      this.#own.setMediaStream(this.#microphone.media)
      this.#client.publish(this.#own, ({ err_msg }) =>
        this.#tell('on_error', PUBLISH_FAILED, err_msg),
      )
    }
    if (this.#isMutedLocally) this.#own?.muteAudio()
    else this.#own?.unmuteAudio()
    const isCaptured = this.#isPublishing && this.#hasMicrophone && !this.#isMutedLocally
    this.#microphone.capture(isCaptured ? this.#constraints() : undefined).then(
      () => {
        this.#isCaptureRefused = false
      },
      (error) => this.#missMicrophone(String(error)),
    )
  }

  /** A microphone that has ended by itself may be there again. One that ends each time is broken. */
  #captureAgain() {
    if (this.#isCapturedAgain) this.#missMicrophone('It has ended again')
    else this.#follow()
    this.#isCapturedAgain = true
  }

  #missMicrophone(reason: string) {
    this.#tell('on_warning', 'microphone', reason)
    this.#isCaptureRefused = true
    if (this.#isOpen) this.#refuseMicrophone()
  }

  #constraints() {
    const choice = { audio_source: this.#microphoneId ?? null, ...NO_PICTURE }
    const { audio } = get_constraints(SOUND, choice, this.#client.client?.stream_config_parser)
    return audio || undefined
  }

  #listen() {
    const client = this.#client
    const tell = this.#tell
    client.on('stream-added', ({ stream }) => this.#subscribe(stream))
    client.on('stream-subscribed', ({ stream, uid }) => {
      this.#received.set(uid, stream)
      stream.play()
      stream.setAudioOutputDeviceId(this.#speakerId)
    })
    client.on('stream-removed', ({ uid }) => this.#received.delete(uid))
    client.on('publish-failed', () => tell('on_error', PUBLISH_FAILED, 'publish failed'))
    // Who only listens would take it for silence.
    client.on('subscribe-failed', () => this.#lose())
    client.on('websock-closed', () => this.#loseService())
    client.on('peer-join', ({ uid }) => tell('on_remote_user_joined', uid))
    client.on('peer-leave', ({ uid }) => tell('on_remote_user_leaved', uid))
    client.on('remote-user-mute', ({ uid }) => tell('on_remote_user_mute_audio', uid, true))
    client.on('remote-user-unmute', ({ uid }) => tell('on_remote_user_mute_audio', uid, false))
    client.on('force-mute', () => tell('on_audio_mute_by_sys'))
    client.on('force-channel-mute', () => tell('on_channel_audio_mute_by_sys'))
    for (const [event, reason] of Object.entries(KICKS)) {
      client.on(event as keyof typeof KICKS, () => tell('on_leave_by_sys', reason))
    }
    client.on('mute-voice-response', ({ result }) => this.#answerMute(true, result))
    client.on('unmute-voice-response', ({ result }) => this.#answerUnmute(result))
    client.on('audio-device-detect', ({ audioinput_found }) => {
      this.#hasMicrophone = audioinput_found
      this.#follow()
    })
    client.on('set-audio-mode-result', () => this.#follow())
    client.on('speaker-status', ({ volume }) => {
      this.#ownVolume = volume
    })
    client.on('speaker-users', ({ remote_speaker_users_list: speakers }) => {
      const volumes = speakers.map(({ uid, volume }) => [uid, Math.round(volume)])
      for (const { uid, receive_rtt } of speakers) this.#delays[uid] = receive_rtt
      this.#tellVolumes({ [this.#params.uid]: this.#ownVolume, ...Object.fromEntries(volumes) })
    })
    client.on('send-delay', ({ send_rtt }) => {
      if (!this.#isJoined) return
      // The first comes before anything was measured.
      if (send_rtt >= 0) this.#delays[this.#params.uid] = send_rtt
      tell('onRemoteNetDelay', this.#delays)
      this.#tellLoss()
    })
  }

  /**
   * An answer that comes too late must leave nobody unheard. Where the speaker goes meanwhile, his
   * stream ends, and with it the attempt: that is no failure.
   */
  #subscribe(stream: ZvrtcStream, repeats = REPEATS) {
    this.#client.subscribe(stream, ({ err_msg }) => {
      this.#tell('on_warning', 'subscribe', err_msg)
      if (repeats > 0) this.#subscribe(stream, repeats - 1)
      else this.#lose()
    })
  }

  /** The computer gives no sound: else he would talk to nobody. */
  #refuseMicrophone() {
    this.#client.muteVoice()
    this.#answerMute(false, NO_MICROPHONE)
  }

  /** Whoever wants to speak isn't silent because his wish got lost. */
  #answerUnmute(result: number) {
    if (result === 0 && this.#isCaptureRefused) this.#refuseMicrophone()
    else if (result !== NO_ANSWER) this.#answerMute(false, result)
    else if (this.#unmutesLeft-- > 0) this.#client.unMuteVoice()
    else this.#lose()
  }

  /** No line to the service is tried any more, so that it can't be told of the end either. */
  #loseService() {
    this.#isKnown = false
    this.#lose()
  }

  /** One loss can show in several ways. */
  #lose() {
    if (!this.#isJoined) return
    this.#isJoined = false
    this.#tell('on_connection_lost')
  }

  #answerMute(isMute: boolean, result: number) {
    if (result === 0) {
      this.#isMuted = isMute
      this.#isOpen = !isMute
    }
    this.#tell('on_mute_audio_resp', isMute, result, JSON.stringify({ error: result }))
  }

  #tellVolumes(volumes: Record<string, number>) {
    if (isEqual(volumes, this.#volumes)) return
    this.#volumes = volumes
    this.#tell('onMixVolumes', volumes)
  }

  /** In percent of what should have arrived since the last time. */
  async #tellLoss() {
    const connections = [...this.#received.values()].map((stream) =>
      stream.get_zvrtc_connection()?.get_peer_connection(),
    )
    const reports = (await Promise.all(connections.map(reportsOf))).flat()
    const incoming = reports.filter(({ type }) => type === 'inbound-rtp')
    const lost = sumBy(incoming, ({ packetsLost = 0 }) => packetsLost)
    const all = lost + sumBy(incoming, ({ packetsReceived = 0 }) => packetsReceived)
    const expected = all - this.#packets.all
    const rate = expected > 0 ? (100 * (lost - this.#packets.lost)) / expected : 0
    this.#packets = { lost, all }
    this.#tell('onNetLostRate', Math.max(0, rate))
  }
}

const NO_PICTURE = { video_source: null, width: null, height: null, frame_rate: null }
