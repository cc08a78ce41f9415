import type { ZvrtcStream } from '../media/stream'
import type { Speaker } from './rules/volumes'

interface StreamEvent {
  stream: ZvrtcStream
  stream_id: string
  uid: number
}

/** Of the user's own voice: 1 is quiet, 2 muted, 3 speaking. */
export interface SpeakerStatus {
  status: 1 | 2 | 3
  volume: number
}

/** The status is one of `SendDelayStatus`. */
export interface SendDelay {
  status: number
  send_rtt: number
}

/** What a client tells of. */
export interface ClientEvents {
  'stream-published': (event: StreamEvent) => void
  /** There is a stream that may be subscribed. */
  'stream-added': (event: { stream: ZvrtcStream; remote_uid: number }) => void
  'stream-subscribed': (event: StreamEvent) => void
  'peer-leave': (event: { uid: number; stream: ZvrtcStream | null }) => void
  'stream-removed': (event: StreamEvent) => void
  'device-disabled': () => void
  'publish-failed': (event: StreamEvent) => void
  'subscribe-failed': (event: StreamEvent) => void
  'websock-closed': (reason: string) => void
  'cdn-stream-ready': (event: { stream_id: string }) => void
  'cdn-stream-failed': (event: { stream_id: string }) => void
  'vad-state': (event: { mute_state: boolean; vad: boolean }) => void
  'peer-join': (event: { uid: number }) => void
  'force-mute': () => void
  'force-leave-channel': () => void
  'force-channel-mute': () => void
  'force-channel-leave-channel': () => void
  'remote-user-unmute': (event: { uid: number }) => void
  'remote-user-mute': (event: { uid: number }) => void
  'speaker-users': (event: { remote_speaker_users_list: Speaker[] }) => void
  'mute-voice-response': (event: { result: number }) => void
  'unmute-voice-response': (event: { result: number }) => void
  'device-change': () => void
  'channel-switch': () => void
  'repeated-join': () => void
  'speaker-status': (event: SpeakerStatus) => void
  'audio-device-detect': (event: { audioinput_found: boolean; audiooutput_found: boolean }) => void
  'audio-input-device-disable': () => void
  'audio-input-device-change': () => void
  'send-delay': (event: SendDelay) => void
  'audio-output-device-change': () => void
  'audio-input-detect-result': (event: { status: boolean }) => void
  'set-audio-mode-result': (event: { status: boolean; msg: string | null }) => void
  'receive-delay': (event: { receive_rtt: number }) => void
  'browser-version-is-too-low': () => void
  'peer-event': (event: { type: number; ext_msg: string }) => void
}
