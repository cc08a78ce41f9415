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

export function openLink(address?: string | null) {
  if (!address) return
  const hasScheme = /http/i.test(address) && /^\s*[a-z]+:/i.test(address)
  const link = hasScheme ? address : `https://${address}`
  if (isWebPage(link)) window.open(link)
}
