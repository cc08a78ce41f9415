import type { RootState } from '../../start/create-store'
import { useAppSelector } from '../../store/app-hooks'

/** The picture service names stickers by what follows their ending; without it they move. */
export const removeFacePath = (address: string) =>
  address.includes('.gif/face') ? address.replace(/\.gif.*$/s, '.gif') : address

/** The same picture in a format that can be shown; nothing where there is no address to ask. */
export function toPngAddress(address: string): string | undefined {
  const url = URL.parse(address)
  if (!url || !/^https?:$/.test(url.protocol)) return undefined
  url.search = '?imageView2/format/png'
  return url.href
}

/** A GIF as a video, where its host makes one. */
export function toVideoAddress(address: string): string | undefined {
  const [path = '', query = ''] = address.split(/\?(.*)/s)
  return path.endsWith('.gif') ? `${path}/giflive2mp4?${query}` : undefined
}

const makesVideos = ({ common }: RootState, address: string) => {
  const host = URL.parse(address)?.host
  const { resize = {} } = common.config.resizeConfig
  return Boolean(host && resize[host]?.fixed?.includes('giflive2mp4'))
}

/** Nothing for a picture that stays one. */
export const useVideoAddress = (address: string): string | undefined =>
  useAppSelector((state) => (makesVideos(state, address) ? toVideoAddress(address) : undefined))
