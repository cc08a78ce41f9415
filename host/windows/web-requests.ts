import type { OnHeadersReceivedListenerDetails, Session } from 'electron'
import { env } from '../config/env'
import { asOfPassport, keepPassportCookies, passportPatterns } from '../signin/passport-requests'
import { isOwnOrigin } from './pages'

/** What the host has a say in of all that its windows load. Electron keeps one listener for each event. */
export function interceptRequest(session: Session) {
  const { webRequest } = session
  webRequest.onBeforeSendHeaders({ urls: passportPatterns() }, (request, proceed) =>
    proceed(asOfPassport(request)),
  )
  webRequest.onHeadersReceived({ urls: ['http://*/*', 'https://*/*'] }, async (answer, proceed) => {
    if (isForeignDrawing(answer)) return proceed({ cancel: true })
    await keepPassportCookies(session, answer)
    proceed({})
  })
}

/**
 * Whether one of the application's pages is about to show an SVG of somebody else. Members choose the
 * addresses of pictures, and a thousand bytes of SVG can keep the page that draws them busy for hours.
 * The parts of a multipart answer have types of their own, which nobody sees here. The platform's own
 * hosts have icons of that kind.
 */
function isForeignDrawing(answer: OnHeadersReceivedListenerDetails): boolean {
  const { url, resourceType, initiatorOrigin = '', responseHeaders = {} } = answer
  return (
    resourceType === 'image' &&
    isOwnOrigin(initiatorOrigin) &&
    Object.entries(responseHeaders).some(
      ([name, values]) => /^content-type$/i.test(name) && /svg|multipart/i.test(String(values)),
    ) &&
    !ownHosts().includes(new URL(url).host)
  )
}

const ownHosts = () => Object.values(env).map((value) => URL.parse(String(value))?.host)
