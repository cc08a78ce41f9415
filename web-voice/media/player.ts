import { ZvrtcLogger } from '../logger'

/** How a stream is shown. */
export const RTC_PLAYER_TYPE = { AUDIO_PLAYER: 0, VIDEO_PLAYER: 1 } as const

/** Only a video's player reads it. Without a style both are on. */
export interface PlayerStyle {
  controls?: boolean
  playsinline?: boolean
}

interface Played {
  stream_id: string | null
  media: MediaStream | null
}

/** Each player stands in a division of its own. It begins silenced. */
export function createAudioPlayer(played: Played, isDisplayed: boolean): HTMLAudioElement {
  const player = createPlayer('audio', played)
  player.controls = true
  if (!isDisplayed) player.style.display = 'none'
  return player
}

export function createVideoPlayer(played: Played, style?: PlayerStyle): HTMLVideoElement {
  const { controls = false, playsinline = false } = style ?? { controls: true, playsinline: true }
  const player = createPlayer('video', played)
  player.controls = controls
  player.playsInline = playsinline
  player.style.cssText = 'width: 100%; height: 100%; object-fit: cover'
  return player
}

function createPlayer<Kind extends 'audio' | 'video'>(kind: Kind, { stream_id, media }: Played) {
  const container = document.createElement('div')
  container.id = `zvrtc_sdk_${kind}_div_${stream_id}`
  const player = document.createElement(kind)
  player.id = `zvrtc_sdk_${kind}_${stream_id}`
  player.autoplay = true
  player.muted = true
  player.srcObject = media
  container.append(player)
  return player
}

export function endPlayer(player: HTMLMediaElement | null): void {
  if (!player) return
  player.pause()
  player.srcObject = null
  player.parentElement?.remove()
}

export function letSound(player: HTMLMediaElement): void {
  player.muted = false
  player.play().catch((error) => ZvrtcLogger.log('the player does not start : ', error))
}

/** Whether the player can choose its output; it is switched later. */
export function attachSinkId(player: HTMLMediaElement, deviceId: string): boolean {
  if (!('setSinkId' in player)) {
    ZvrtcLogger.log('Browser does not support output device selection.')
    return false
  }
  player.setSinkId(deviceId).then(
    () => {
      const element = `to element with ${player.title} as source.`
      ZvrtcLogger.log(`Success, audio output device attached: ${deviceId} ${element}`)
    },
    (error) => {
      const isInsecure = error.name === 'SecurityError'
      const advice = 'You need to use HTTPS for selecting audio output device: '
      ZvrtcLogger.log(isInsecure ? `${advice}${error}` : error)
    },
  )
  return true
}
