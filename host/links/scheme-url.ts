import { defaults } from '#common/config/table'
import type { RouteAction } from '#common/ipc/window-bus'
import { URL_SOURCE } from '#common/url-source'

const START = `${defaults.APP_SCHEMES}://`

export const isSchemeUrl = (text: string) => text.startsWith(START)

/** Links come from anywhere: one that can't be read is none. */
export function parseSchemeUrl(link: string): URL | undefined {
  try {
    const text = decodeURI(link)
    return isSchemeUrl(text) ? new URL(text) : undefined
  } catch {
    return undefined
  }
}

/** What a link asks of the main window's page. */
export function routeActionOf(link: string): RouteAction | undefined {
  const url = parseSchemeUrl(link)
  if (url?.host === 'login') return { type: 'openLogin', payload: {} }
  if (url?.host !== 'main') return undefined
  const read = (key: string) => Number(url.searchParams.get(key))
  const isShared = read('url_source') === URL_SOURCE.站外分享链接唤起
  return {
    type: isShared ? 'gotoChannelFromShare' : 'gotoChannel',
    payload: { fid: read('fid'), sid: read('sid') },
  }
}
