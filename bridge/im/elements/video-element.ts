import { pickBy } from 'es-toolkit/object'
import type { NativeVideo } from '#common/engines/im-records'
import { bigIntegerOf, integerOf } from '../engine-values'
import { MessageType } from './message-type'
import { UploadedElement } from './uploaded-element'
import { toWebAddress } from './web-address'

/** 64-bit integers as decimal text. */
interface Source {
  remoteVideoUrl?: string
  videoUrl?: string
  videoType?: string
  videoID?: string
  videoUUID?: string
  videoSize?: number | string
  /** Seconds. */
  duration?: number | string
  videoList?: unknown[]
  snapshotUUID?: string
  snapshotUrl?: string
  snapshotSize?: number | string
  snapshotWidth?: number
  snapshotHeight?: number
  thumbUrl?: string
  thumbSize?: number | string
  file?: File
}

interface Snapshot {
  url?: string
  width?: number
  height?: number
  size?: number
  uuid?: string
  /** Of the video, in seconds. */
  duration?: number
}

/** The cover picture goes by two names, "snapshot" and "thumb"; readers use either. */
export class VideoElement extends UploadedElement {
  readonly type = MessageType.Video
  readonly content

  constructor(source: Source) {
    super()
    const { videoUrl, snapshotUUID, snapshotUrl, snapshotSize, thumbUrl } = source
    const { snapshotWidth, snapshotHeight } = source
    this.content = {
      videoDownloadFlag: 2,
      thumbDownloadFlag: 2,
      remoteVideoUrl: source.remoteVideoUrl || videoUrl || '',
      videoFormat: source.videoType,
      videoSecond: integerOf(source.duration),
      videoSize: source.videoSize,
      videoUrl,
      videoUUID: source.videoUUID,
      thumbUUID: snapshotUUID,
      snapshotUUID,
      thumbFormat: snapshotUrl,
      snapshotWidth,
      thumbWidth: snapshotWidth,
      snapshotHeight,
      thumbHeight: snapshotHeight,
      thumbSize: source.thumbSize || snapshotSize,
      snapshotSize,
      thumbUrl: snapshotUrl || thumbUrl,
      snapshotUrl: snapshotUrl || thumbUrl,
      videoId: source.videoID ?? '',
      videoExtElems: source.videoList ?? [],
      file: source.file ?? {},
    }
  }

  updateVideoId(id: string) {
    if (id) this.content.videoId = id
  }

  updateVideoFormat(name: string) {
    this.content.videoFormat = name
  }

  updateVideoUrl(address: string) {
    if (!address) return
    this.content.remoteVideoUrl = toWebAddress(address)
    this.content.videoUrl = this.content.remoteVideoUrl
  }

  /** A value that is missing, empty or 0 changes nothing. */
  updateSnapshotInfo({ url, width, height, size, uuid, duration }: Snapshot) {
    const snapshot = {
      thumbUrl: url,
      snapshotUrl: url,
      thumbWidth: width,
      snapshotWidth: width,
      thumbHeight: height,
      snapshotHeight: height,
      thumbSize: size,
      snapshotSize: size,
      thumbUUID: uuid,
      snapshotUUID: uuid,
    }
    Object.assign(this.content, pickBy(snapshot, Boolean))
    if (duration) this.content.videoSecond = Math.trunc(duration)
  }

  getCppElement(): NativeVideo {
    const { content } = this
    return {
      videoPath: '',
      snapshotPath: '',
      videoUUID: content.videoUUID ?? '',
      videoID: content.videoId,
      videoSize: bigIntegerOf(content.videoSize),
      videoType: content.videoFormat || 'mp4',
      duration: content.videoSecond ?? 0,
      snapshotUUID: content.thumbUUID ?? '',
      snapshotSize: bigIntegerOf(content.snapshotSize),
      snapshotWidth: content.snapshotWidth ?? 0,
      snapshotHeight: content.snapshotHeight ?? 0,
      videoUrl: content.videoUrl ?? '',
      snapshotUrl: content.snapshotUrl ?? '',
      videoList: content.videoExtElems,
    }
  }

  override sendable() {
    return this.content.remoteVideoUrl !== ''
  }
}
