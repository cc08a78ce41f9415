import type { VoiceError } from '#common/voice/errors'
import { decodeFrame } from '#common/voice/signalling/frame'
import type { VoiceServers } from '../../web-voice/config'
import type { ClientEvents } from '../../web-voice/manager/events'
import type { ZvrtcStream } from '../../web-voice/media/stream'
import { ZvrtcSDKApi } from '../../web-voice/zvrtc-sdk-api'
import { listenTo, playTone } from './tones'

const { AID_AUDIO_CHANNEL } = ZvrtcSDKApi.AppId
const { BIZ_TYPE_AUDIO_CHANNEL } = ZvrtcSDKApi.BizType

const EVENTS: (keyof ClientEvents)[] = [
  'force-channel-mute',
  'force-leave-channel',
  'force-mute',
  'peer-join',
  'peer-leave',
  'remote-user-mute',
  'remote-user-unmute',
  'repeated-join',
  'speaker-users',
  'stream-removed',
  'websock-closed',
]

/** The page's visit to a voice room. */
export let client: ReturnType<typeof ZvrtcSDKApi.createClient>

/** What the client has told, without the streams. */
export const told: ({ event: string } & Record<string, unknown>)[] = []

/** The last word of each method that it asked for, on each of its sockets. */
export const lines = new Map<WebSocket, string[]>()

const sounds = new Map<number, { stream: ZvrtcStream; ear: ReturnType<typeof listenTo> }>()

const { send } = WebSocket.prototype
WebSocket.prototype.send = function (data) {
  const frame = data instanceof Uint8Array ? decodeFrame(data) : undefined
  const method = frame?.meta.method.split('.').at(-1)
  if (method) lines.set(this, [...(lines.get(this) ?? []), method])
  send.call(this, data)
}

/** Enters a voice room, and hears whoever is there or comes. */
export async function enter(servers: VoiceServers, uid: number, room: number): Promise<void> {
  client = ZvrtcSDKApi.createClient({ servers })
  for (const event of EVENTS) {
    client.on(event, (detail?: unknown) => {
      told.push({ event, ...(detail as object), stream: undefined })
    })
  }
  client.on('stream-added', ({ stream }) => client.subscribe(stream))
  client.on('stream-subscribed', ({ stream, uid }) => {
    stream.play()
    if (stream.media_stream) sounds.set(uid, { stream, ear: listenTo(stream.media_stream) })
  })
  await settle((success, failure) => {
    const ids = [AID_AUDIO_CHANNEL, BIZ_TYPE_AUDIO_CHANNEL, `visit-${uid}`, uid, room, 1] as const
    const join = () => client.join('', String(room), String(uid), success, failure)
    client.init(...ids, join, failure)
  })
}

/** Sends a tone of so many hertz, or what the microphone hears. Gives the track that is sent. */
export async function talk(frequency?: number): Promise<MediaStreamTrack | undefined> {
  const stream = client.createStream({ audio: true, video: false })
  if (frequency) stream.setMediaStream(playTone(frequency).media)
  else await settle((success, failure) => stream.init(success, failure))
  await settle((success, failure) => {
    client.on('stream-published', success)
    client.publish(stream, failure)
  })
  return stream.media_stream?.getAudioTracks()[0]
}

const settle = (ask: (success: () => void, failure: (error: VoiceError) => void) => void) =>
  new Promise<void>((resolve, reject) => {
    ask(resolve, ({ err_code, err_msg }) => reject(new Error(`${err_code} ${err_msg}`)))
  })

/** Whether the user's tone is heard, and how loud his player is set. Undefined without a stream. */
export function hear(uid: number, frequency: number) {
  const sound = sounds.get(uid)
  return sound && { isHeard: sound.ear.hears(frequency), volume: sound.stream.getAudioLevel() }
}

/** Leaves the room, and forgets all that was heard there. */
export function leave(): void {
  client.leave()
  for (const { ear } of sounds.values()) ear.end()
  sounds.clear()
  lines.clear()
  told.length = 0
}
