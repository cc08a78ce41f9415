import { userHttp } from '../../webapi/http'

interface Rendition {
  resolution: number
  url?: string
}

const WANTED = 2

/** Lists show a still of this size. */
export const getPosterUrl = (snapshotUrl: string) =>
  snapshotUrl && `${snapshotUrl}${snapshotUrl.includes('?') ? '&' : '?'}imageView2/3/w/434/h/244`

/** Where the stored video plays from now on; nothing where the platform has none. Fails without an answer. */
export async function getVideoUrl(videoId: string): Promise<string | undefined> {
  const url = '/pcgapi/ordnc/messaging/usermanager/upload/getVideoPlayInfos'
  const reply = await userHttp.post<{ list?: Rendition[] }>(url, { fid: videoId, app_id: 1000 })
  const renditions = reply.data?.list ?? []
  return (renditions.find(({ resolution }) => resolution === WANTED) ?? renditions[0])?.url
}

let playing: HTMLVideoElement | undefined

/** One video at a time: the one before stops. */
export function startsPlaying(video: HTMLVideoElement): void {
  if (playing !== video) playing?.pause()
  playing = video
}
