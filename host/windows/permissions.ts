import type { App, Session } from 'electron'
import { isCaptchaOrigin, isOwnOrigin } from './pages'

/** The local platform, and other clients of the user's that run on this computer. */
const LOCAL_NETWORK = ['local-network', 'local-network-access', 'loopback-network']

const forOwnPages = [
  ...LOCAL_NETWORK,
  'clipboard-read',
  'clipboard-sanitized-write',
  'fullscreen',
  'media',
  'notifications',
  'speaker-selection',
]

/** Pages of others stand in frames of the main window: of them, players may fill the screen. */
export function limitPermissions(session: Session) {
  session.setPermissionCheckHandler((_page, permission, origin) => mayUse(permission, origin))
  session.setPermissionRequestHandler((_page, permission, answer, { requestingUrl }) =>
    answer(mayUse(permission, requestingUrl)),
  )
}

/**
 * Electron would present the first certificate in the system's store to any server that asks, such as
 * that of a picture in a message. Some name their owner.
 */
export function withholdCertificates(app: Pick<App, 'on'>) {
  app.on('select-client-certificate', (event, _page, _address, _certificates, answer) => {
    event.preventDefault()
    answer()
  })
}

export function mayUse(permission: string, address: string): boolean {
  if (isOwnOrigin(address)) return forOwnPages.includes(permission)
  if (isCaptchaOrigin(address) && LOCAL_NETWORK.includes(permission)) return true
  return permission === 'fullscreen'
}
