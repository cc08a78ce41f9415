import type { OnHeadersReceivedListenerDetails } from 'electron'
import { env } from '../config/env'
import { isOwnOrigin } from './pages'

type Answer = Pick<
  OnHeadersReceivedListenerDetails,
  'url' | 'resourceType' | 'initiatorOrigin' | 'responseHeaders'
>

/**
 * Whether one of the application's pages is about to show an SVG of somebody else. Members choose the
 * addresses of pictures, and a thousand bytes of SVG can keep the page that draws them busy for hours.
 * The platform's own hosts have icons of that kind.
 */
export function isForeignDrawing(answer: Answer): boolean {
  const { url, resourceType, initiatorOrigin = '', responseHeaders = {} } = answer
  return (
    resourceType === 'image' &&
    isOwnOrigin(initiatorOrigin) &&
    Object.entries(responseHeaders).some(
      ([name, values]) => /^content-type$/i.test(name) && /svg/i.test(String(values)),
    ) &&
    !knownHosts().includes(new URL(url).host)
  )
}

const knownHosts = () => Object.values(env).map((value) => URL.parse(String(value))?.host)
