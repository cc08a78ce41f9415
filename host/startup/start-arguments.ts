import { isSchemeUrl } from '../links/scheme-url'

/** The last "--key=value" wins. */
export function getCMDArgs(key: string, startArguments: readonly string[], fallback = ''): string {
  const start = `--${key}=`
  const argument = startArguments.findLast((text) => text.startsWith(start))
  return argument?.slice(start.length) ?? fallback
}

export type StartRoute = { type: 'pcclient' | 'plain' } | { type: 'link'; link: string }

/** What a start asks of the application that runs already. */
export function routeStart(startArguments: readonly string[]): StartRoute {
  const openType = getCMDArgs('openType', startArguments) || getCMDArgs('opentype', startArguments)
  if (openType === 'pcclient') return { type: 'pcclient' }
  // Electron puts arguments of its own behind those of a second start.
  const link = startArguments.findLast(isSchemeUrl)
  return link ? { type: 'link', link } : { type: 'plain' }
}
