import type { VoiceAudioObserver, VoiceEventHandler } from '#common/engines/voice'
import type { VoiceServers } from '../../../web-voice/config'

export const CHANNEL = 'voice-engine'

/** Who is to talk, and where. */
export interface VisitParams {
  servers: VoiceServers
  appId: string
  bizType: number
  tracerId: string
  uid: string
  channelId: string
  roomId: string
  nickName: string
}

/** What the engine asks of its page, in order. */
export interface Orders {
  init(params: VisitParams): void
  setDid(did: string): void
  join(): void
  leave(reason: string): void
  /** Whether others may get anything of the user at all. */
  publish(isPublishing: boolean): void
  /** Silence without a word to the service. */
  muteLocally(isMuted: boolean): void
  mute(isMuted: boolean): void
  /** A name, or none for the default device. */
  setMicrophone(name?: string): void
  setSpeaker(name?: string): void
  setMicrophoneVolume(volume: number): void
  setSpeakerVolume(volume: number): void
  setUserVolume(uid: string, volume: number): void
  setAudioMode(mode: number): void
}

/** Names by id. */
export type DeviceNames = Record<string, string>

/** What the page tells: callbacks of the engine, and what only the engine needs. */
export interface Reports extends VoiceEventHandler, VoiceAudioObserver {
  devices(microphones: DeviceNames, speakers: DeviceNames): void
}

/** How the page reaches the engine. */
export interface EngineLink {
  tell<Name extends keyof Reports>(name: Name, ...values: Parameters<Reports[Name]>): void
  listen(take: (name: keyof Orders, ...values: unknown[]) => void): void
}
