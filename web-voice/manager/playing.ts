import { LogReporterApi } from '../log-reporter'
import { ZvrtcLogger } from '../logger'
import { RTC_PLAYER_TYPE } from '../media/player'
import type { ZvrtcStream } from '../media/stream'
import type { Manager } from './manager'
import { isVolume, volumeOfStream } from './rules/volumes'
import { isAudioChannel, type PlayerConfig } from './state'

/** Chooses where and how a user's stream is shown, now or once it arrives. */
export function update_player(
  { state }: Manager,
  config: { video: boolean } | undefined,
  user_id: number | string,
  id: string,
  style?: PlayerConfig['style'],
): void {
  const text = `update_player config:${JSON.stringify(config)} user_id:${user_id} id:${id}`
  LogReporterApi.report_log(text)
  const uid = Number(user_id)
  if (!config || !uid) return
  state.player_config_map.set(uid, { video: config.video, id, style })
  const stream = state.ready_stream_map.get(uid)
  if (stream) update_player_impl({ state }, stream)
}

export function update_player_impl({ state }: Pick<Manager, 'state'>, stream: ZvrtcStream): void {
  const config = state.player_config_map.get(Number(stream.getUserId()))
  if (!config) return
  const { AUDIO_PLAYER, VIDEO_PLAYER } = RTC_PLAYER_TYPE
  stream.update_player_type(config.video ? VIDEO_PLAYER : AUDIO_PLAYER, config.id, config.style)
}

/** From 0 to 100, of all who are heard from a channel. */
export function update_channel_volume(
  manager: Manager,
  channel_id: number | string,
  volume: number,
): void {
  const { state } = manager
  if (isAudioChannel(state)) {
    if (!isVolume(volume)) return
    state.volumes.subscribe_audio_volume_percent = volume / 100
    applyVolumes(manager)
    return
  }
  for (const stream of state.ready_stream_map.values()) {
    if (stream.getRoomId() === Number(channel_id)) stream.setAudioVolume(volume)
  }
}

export function set_remote_user_audio_volume(
  manager: Manager,
  user_id: number | string,
  volume: number,
): void {
  const uid = Number(user_id)
  if (!uid || !isVolume(volume)) {
    ZvrtcLogger.log('set remote user audio volume failed, invalid param uid : ', user_id)
    return
  }
  manager.state.volumes.uid_to_volume_map.set(uid, volume)
  applyVolumes(manager)
}

/** -1 for whoever was never turned up or down. */
export const get_remote_user_audio_volume = ({ state }: Manager, user_id: number | string) =>
  state.volumes.uid_to_volume_map.get(Number(user_id)) ?? -1

/** Gives the players of an audio channel the volumes that the state asks for. */
export function applyVolumes({ state }: Manager): void {
  const { volumes } = state
  if (!isAudioChannel(state)) return
  for (const [uid, stream] of state.ready_stream_map) {
    const stream_id = stream.getStreamId()
    if (stream.getIsPublisher() || !stream_id) continue
    const volume = volumeOfStream(volumes, stream_id, uid)
    if (volumes.stream_id_to_volume_map.get(stream_id) === volume) continue
    volumes.stream_id_to_volume_map.set(stream_id, volume)
    stream.setAudioVolume(volume)
  }
}

/** The answer of the last player that was switched, -1 where there is none. */
export function set_audio_output_deviceid({ state }: Manager, device_id: string): number {
  LogReporterApi.report_log(`set_audio_output_deviceid, deviceId : ${device_id}`)
  const others = [...state.ready_stream_map.values()].filter((stream) => !stream.getIsPublisher())
  return others.map((stream) => stream.setAudioOutputDeviceId(device_id)).at(-1) ?? -1
}
