/// <reference types="vite/client" />
import { ZVIMElemType } from '#common/engines/im-records'
import { readPictureFormat } from '../picture-format'

const files = import.meta.glob<string>('./media/*', {
  eager: true,
  query: '?inline',
  import: 'default',
})

/** Pictures and videos that the platform has from the first day, by name. */
export const media: ReadonlyMap<string, Buffer> = new Map(
  Object.entries(files).map(([path, address]) => [
    path.replace('./media/', ''),
    Buffer.from(address.slice(address.indexOf(',') + 1), 'base64'),
  ]),
)

/** Saved texts name the host, whose port changes. */
const HOST = 'http://main.platform.invalid'

export const pictureUrl = (name: string) => `${HOST}/picture/${name}`

/** Size and address as the sender's client tells them. */
export function describePicture(name: string) {
  const bytes = media.get(name)
  const format = bytes && readPictureFormat(bytes)
  if (!format) throw new Error(`No picture ${name}`)
  return { url: pictureUrl(name), width: format.width, height: format.height, size: bytes.length }
}

/** None is large enough to have reduced copies. */
export const pictureElement = (picture: { url: string; width: number; height: number }) => ({
  elemType: ZVIMElemType.ZVIM_ELEM_TYPE_IMAGE,
  path: '',
  imageList: [0, 1, 2].map((type) => ({ uuid: '', size: 0, type, ...picture })),
})

export function videoElement(name: string, cover: string) {
  const { url, width, height, size } = describePicture(cover)
  return {
    elemType: ZVIMElemType.ZVIM_ELEM_TYPE_VIDEO,
    videoID: name,
    videoUrl: `${HOST}/video/${name}`,
    videoType: 'mp4',
    videoSize: media.get(name)?.length ?? 0,
    duration: 4,
    snapshotUrl: url,
    snapshotWidth: width,
    snapshotHeight: height,
    snapshotSize: size,
  }
}
