import { getSetting } from '../services/settings'

/** Opens a live room on the platform's own site. */
export function jumpRoom(roomId?: number | string | null) {
  if (roomId) openLink(`${getSetting('MAIN_URL')}/${roomId}`)
}

/** The address may come from a chat message: only web pages are opened. */
export function openLink(address?: string | null) {
  if (!address) return
  const hasScheme = /http/i.test(address) && /^\s*[a-z]+:/i.test(address)
  const link = hasScheme ? address : `https://${address}`
  if (URL.canParse(link) && /^https?:$/.test(new URL(link).protocol)) window.open(link)
}
