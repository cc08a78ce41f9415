import * as v from 'valibot'
import { text } from '../values/foreign'

const texts = v.fallback(v.array(text), [])

/** How the server describes links of the platform itself, for each kind of target. */
export const InnerLinkRules = v.record(
  v.string(),
  v.object({ hosts: texts, urlParttern: texts, queryUrlParttern: texts }),
)

export type InnerLinkRules = v.InferOutput<typeof InnerLinkRules>

/** Where a link names its target. */
export const LinkMode = { anywhere: 0, path: 1, query: 2 } as const
export type LinkMode = (typeof LinkMode)[keyof typeof LinkMode]

interface ChannelLink {
  fid: string
  sid?: string
}

/** What a link of the platform leads to, as its card asks for it. */
export type IdentifiableLinkParams =
  | { cardType: 1; rid: number }
  | { cardType: 2; postId: string }
  | { cardType: 3; hashId: string }
  | { cardType: 4; url: string }
  | ({ cardType: 5 } & ChannelLink)
  | { cardType: 6; topicId: string }

/** Links need no scheme. */
export const toAddress = (link: string): URL | null =>
  URL.parse(link.includes('http') ? link : `https://${link}`)

/** The first rule that a link follows names its kind. */
export function findRule(
  link: string,
  rules: InnerLinkRules,
): { kind: string; mode: LinkMode } | undefined {
  const address = toAddress(link)
  if (!address) return undefined
  const { href, hostname, pathname } = address
  const folder = href.slice(0, href.lastIndexOf('/') + 1).replaceAll(/https?:\/\//g, '')
  for (const [kind, { hosts, urlParttern, queryUrlParttern }] of Object.entries(rules)) {
    const places = hosts.flatMap((host) => urlParttern.map((path) => host + path))
    if (kind === 'channel') {
      if (places.some((place) => href.includes(place))) return { kind, mode: LinkMode.anywhere }
    } else if (places.includes(folder)) {
      return { kind, mode: LinkMode.path }
    } else if (
      hosts.includes(hostname) &&
      queryUrlParttern.some((fragment) => pathname.includes(fragment))
    ) {
      return { kind, mode: LinkMode.query }
    }
  }
  return undefined
}

/** The id of a link's target; empty where it has none. */
export function getLinkParams(link: string, mode: LinkMode): string {
  const address = toAddress(link)
  if (!address) return ''
  const { pathname, searchParams } = address
  if (mode === LinkMode.path) return pathname.slice(pathname.lastIndexOf('/') + 1)
  return searchParams.get('tid') || searchParams.get('rid') || ''
}

/** The channel that a link leads to, and its room if it names one. */
export function getChannelLinkParams(link: string, mode: LinkMode): ChannelLink | undefined {
  const address = toAddress(link)
  if (!address) return undefined
  const [, , channel, room] = address.hash.split('/')
  if (channel && mode !== LinkMode.query) return toChannelLink(channel, room)
  const query = address.searchParams
  return mode === LinkMode.path ? undefined : toChannelLink(query.get('fid'), query.get('sid'))
}

const toChannelLink = (fid: string | null, sid: string | null | undefined) =>
  fid ? { fid, ...(sid && { sid }) } : undefined

export function getIdentifiableLinkParams(
  link: string,
  mode: LinkMode,
  kind: string,
): IdentifiableLinkParams | undefined {
  if (!link) return undefined
  const id = getLinkParams(link, mode)
  if (kind === 'room') return { cardType: 1, rid: Number(id) }
  if (kind === 'post') return { cardType: 2, postId: id }
  if (kind === 'video') return { cardType: 3, hashId: id }
  if (kind === 'topic') return { cardType: 6, topicId: id }
  if (kind !== 'channel') return { cardType: 4, url: link }
  const channel = getChannelLinkParams(link, mode)
  return channel && { cardType: 5, ...channel }
}

const isId = (id: string) => /^\d/.test(id) && Number.parseInt(id, 10) !== 0

/** Whether it can lead anywhere. */
export function isTarget(params: IdentifiableLinkParams): boolean {
  if (params.cardType === 1) return Boolean(params.rid)
  if (params.cardType === 2) return isId(params.postId)
  if (params.cardType === 5) return isId(params.fid)
  return params.cardType !== 6 || isId(params.topicId)
}

/** Under which key the server is asked about a target, and how its answer is called. */
export function toQuestion(params: IdentifiableLinkParams) {
  const { cardType, ...target } = params
  const ask = (key: number, name: string) => ({ key, name, target })
  if (cardType === 1) return ask(2000, 'room')
  if (cardType === 2) return ask(2001, 'post')
  if (cardType === 3) return ask(2002, 'video')
  if (cardType === 6) return ask(2003, 'topic')
  if (cardType === 4) return undefined
  if (params.sid === undefined) return ask(2004, 'firstChannel')
  return isId(params.sid) ? ask(2005, 'secondChannel') : undefined
}
