import type Protocol from 'devtools-protocol'
import type { WebContents } from './web-contents'

type Given<Method extends 'setPermissionCheckHandler' | 'setPermissionRequestHandler'> = Parameters<
  Electron.Session[Method]
>[0]
type Permission = Parameters<NonNullable<Given<'setPermissionCheckHandler'>>>[1]

/** What the browser would refuse unless it is told otherwise, by the names of both sides. */
const GRANTS = {
  'local-network': ['localNetwork'],
  'local-network-access': ['localNetworkAccess'],
  'loopback-network': ['loopbackNetwork'],
  'clipboard-read': ['clipboardReadWrite'],
  'clipboard-sanitized-write': ['clipboardSanitizedWrite'],
  media: ['audioCapture', 'videoCapture'],
  notifications: ['notifications'],
  'speaker-selection': ['speakerSelection'],
} satisfies Partial<Record<Permission, Protocol.Browser.PermissionType[]>>

/** What documents may do: as in Electron everything, until the application sets its handlers. */
export class Permissions {
  check: Given<'setPermissionCheckHandler'> = null
  request: Given<'setPermissionRequestHandler'> = null

  /** What a window with this page may do, for the browser. */
  grants(contents: WebContents, url: string): Protocol.Browser.PermissionType[] {
    return Object.entries(GRANTS).flatMap(([permission, types]) =>
      this.allows(contents, permission as Permission, url, true) ? types : [],
    )
  }

  /** The browser asks nobody, so both handlers have to agree, the second one without delay. */
  allows(contents: WebContents, permission: Permission, url: string, isMainFrame: boolean) {
    const page = contents as never
    const details = { isMainFrame, requestingUrl: url }
    const origin = `${/^[^:]+:\/\/[^/]*/.exec(url)?.[0] ?? 'null'}/`
    if (this.check && !this.check(page, permission, origin, details)) return false
    let isGranted = !this.request
    const answer = (granted: boolean) => {
      isGranted = granted
    }
    this.request?.(page, permission, answer, details)
    return isGranted
  }
}

/** Runs first in documents that get no notices. The browser can refuse them to whole windows only. */
export function refuseNotices(): void {
  class RefusedNotification extends EventTarget {
    static permission = 'denied'
    static async requestPermission(answer?: (permission: string) => void) {
      answer?.('denied')
      return 'denied'
    }

    onerror?: (event: Event) => void

    constructor(readonly title: string) {
      super()
      setTimeout(() => {
        const event = new Event('error')
        this.onerror?.(event)
        this.dispatchEvent(event)
      })
    }

    close() {}
  }
  Object.assign(globalThis, { Notification: RefusedNotification })
}
