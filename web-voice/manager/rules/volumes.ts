import type { StreamVdInfo } from '#common/voice/signalling/schema.js'

/** How loud the others are, in an audio channel. */
export interface Volumes {
  /** The channel's share, from 0 to 1, of every user's own volume. */
  subscribe_audio_volume_percent: number
  /** From 0 to 100, of those who were turned up or down. */
  uid_to_volume_map: Map<number, number>
  /** Whose voices a stream brought last. */
  stream_id_to_users_map: Map<string, number[]>
  /** What their players were given. */
  stream_id_to_volume_map: Map<string, number>
}

export interface Speaker {
  uid: number
  volume: number
  receive_rtt: number
}

export const FULL_VOLUME = 100

export const newVolumes = (): Volumes => ({
  subscribe_audio_volume_percent: 0.5,
  uid_to_volume_map: new Map(),
  stream_id_to_users_map: new Map(),
  stream_id_to_volume_map: new Map(),
})

export const isVolume = (volume: number): boolean => volume >= 0 && volume <= FULL_VOLUME

/** From 0 to 100, for a stream's player. Before it brings a voice, the publisher's counts. */
export function volumeOfStream(volumes: Volumes, stream_id: string, publisher: number): number {
  const [uid = publisher] = volumes.stream_id_to_users_map.get(stream_id) ?? []
  return volumeOfUser(volumes, uid) * volumes.subscribe_audio_volume_percent
}

const volumeOfUser = ({ uid_to_volume_map }: Volumes, uid: number) =>
  uid_to_volume_map.get(uid) ?? FULL_VOLUME

/** Takes the levels that the service measured, and gives those who speak. */
export function takeLevels(
  volumes: Volumes,
  streams: StreamVdInfo[],
  { own, atLeast, delays }: { own: number; atLeast: number; delays: Map<string, number> },
): Speaker[] {
  return streams.flatMap(({ stream_id, users_vd }) => {
    const others = users_vd.filter(({ uid }) => uid !== own)
    if (!others.length) return []
    volumes.stream_id_to_users_map.set(
      stream_id,
      others.map(({ uid }) => uid),
    )
    return others
      .filter(({ uid, volume }) => volume >= atLeast && volumeOfUser(volumes, uid) > 0)
      .map(({ uid, volume }) => ({ uid, volume, receive_rtt: delays.get(stream_id) ?? -1 }))
  })
}
