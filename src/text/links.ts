import { getSetting } from '../services/settings'

/** Opens a live room on the platform's own site. */
export function jumpRoom(roomId?: number | string | null) {
  if (roomId) openLink(`${getSetting('MAIN_URL')}/${roomId}`)
}

/** Opens a user's page on the forum. */
export const openMemberPage = (hashUid: string) =>
  openLink(`${getSetting('VEBO_URL')}/user/main/${hashUid}`)

/** Addresses come from messages too. Only web pages are opened or framed, never code or files. */
export const isWebPage = (address: string): boolean =>
  URL.canParse(address) && /^https?:$/.test(new URL(address).protocol)

/** The web page that people mean with an address, which needs no scheme. */
export function toWebPage(address: string): string | undefined {
  // What follows the colon of a host is its port.
  const hasScheme = /^\s*[a-z][a-z\d+.-]*:(?!\d)/i.test(address)
  const page = hasScheme ? address : `https://${address}`
  return isWebPage(page) ? page : undefined
}

export function openLink(address?: string | null) {
  const page = address && toWebPage(address)
  if (page) window.open(page)
}
