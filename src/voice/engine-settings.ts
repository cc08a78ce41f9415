import { defaultLogger } from '../log/page-log'
import type { RootState } from '../start/create-store'
import { startAppListening } from '../store/app-store'
import { selectVoiceChannelControl } from './voice-connection'
import { syncLoundnessOutStatusToRemote } from './voice-room-requests'
import { INPUT_TYPE } from './voice-settings'
import { ZVRTC } from './zv-rtc'

/** What the engine is to do, as the user and his room want it. */
function wantedOf(state: RootState) {
  const { sound } = state.common
  const { canOnWheat, canSpeakInPressSpeak } = selectVoiceChannelControl(state)
  const isOpen = sound.loundnessInStatus
  const isSpeaking = isOpen && (sound.type === INPUT_TYPE.自由发言 || canSpeakInPressSpeak)
  return {
    mayPublish: canOnWheat,
    isMicrophoneOpen: isOpen,
    microphoneVolume: isSpeaking ? sound.inputVolume : 0,
    isSpeakerOn: sound.loundnessOutStatus,
    speakerVolume: sound.loundnessOutStatus ? sound.outputVolume : 0,
    userVolumes: state.userVolumes,
  }
}

type Wanted = ReturnType<typeof wantedOf>

const warn = (error: unknown) => defaultLogger.warn('The voice engine', error)

/** Keeps the engine in step with the settings from the moment when it is connected. */
export class EngineSettings {
  /** What the engine has been told; nothing while there is none. */
  #told: Partial<Wanted> | undefined

  constructor() {
    startAppListening({
      predicate: (_action, now, before) =>
        now.common.sound !== before.common.sound ||
        now.userVolumes !== before.userVolumes ||
        selectVoiceChannelControl(now) !== selectVoiceChannelControl(before),
      effect: (_action, { getState }) => this.#follow(getState()),
    })
    // Whoever comes back has a new stream, which the engine might play as loud as any other.
    ZVRTC.subscribe('remote_user_joined', ({ uid }) => {
      const volume = this.#told?.userVolumes?.[uid]
      if (volume !== undefined) ZVRTC.setRemoteUserAudioVolume(uid, volume)?.catch(warn)
    })
  }

  /** The engine has opened or closed the microphone by itself, or could not. */
  hasMicrophone(isMicrophoneOpen: boolean): void {
    if (this.#told) this.#told = { ...this.#told, isMicrophoneOpen }
  }

  #follow(state: RootState) {
    const {
      connectStatus,
      firstChannelID: fid,
      secondChannelID: sid,
    } = selectVoiceChannelControl(state)
    if (connectStatus !== 'connected') {
      this.#told = undefined
      return
    }
    const wanted = wantedOf(state)
    // It was joined with a stream or without one.
    const told = this.#told ?? { mayPublish: wanted.mayPublish }
    this.#told = wanted
    const isNew = (field: keyof Wanted) => told[field] !== wanted[field]
    const orders = [
      isNew('mayPublish') &&
        (wanted.mayPublish ? ZVRTC.startPublishStream() : ZVRTC.stopPublishStream()),
      isNew('isMicrophoneOpen') &&
        (wanted.isMicrophoneOpen ? ZVRTC.unMuteVoice() : ZVRTC.muteVoice()),
      isNew('microphoneVolume') && ZVRTC.setMicrophoneVolume(wanted.microphoneVolume),
      isNew('speakerVolume') && ZVRTC.setAudioVolume(wanted.speakerVolume),
      ...Object.entries(wanted.userVolumes)
        .filter(([uid, volume]) => volume !== told.userVolumes?.[uid])
        .map(([uid, volume]) => ZVRTC.setRemoteUserAudioVolume(Number(uid), volume)),
      isNew('isSpeakerOn') &&
        syncLoundnessOutStatusToRemote({ fid, sid, isMute: !wanted.isSpeakerOn }),
    ]
    Promise.all(orders).catch(warn)
  }
}
