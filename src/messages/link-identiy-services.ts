import * as v from 'valibot'
import { dataOf, replyOf } from '../channels/channel-api'
import { selectMyUserData } from '../channels/me/my-user-data'
import { operationRequestServices } from '../im/message-requests'
import { defaultLogger } from '../log/page-log'
import { getSetting } from '../services/settings'
import { Service } from '../signin/service-base'
import { parseJson } from '../text/json'
import { text } from '../values/foreign'
import { http } from '../webapi/http'
import type { ChatListMessage } from './chat-list-message'
import { readCustomData } from './custom-data'
import {
  findRule,
  getChannelLinkParams,
  getIdentifiableLinkParams,
  getLinkParams,
  type IdentifiableLinkParams,
  InnerLinkRules,
  isTarget,
  toAddress,
  toQuestion,
} from './inner-links'
import { offsiteLinkSlice } from './offsite-links'
import { type OffsiteLink, OffsiteLinkWhiteList } from './offsite-sites'
import { matchLinks, toLinkPattern } from './text/links'

const part = v.fallback(text, '')
const Site = v.object({ domain: part, icon: part, name: part })
/** Each stands there as JSON text. One that makes no sense is a site that no link leads to. */
const Sites = v.fallback(
  v.array(
    v.pipe(
      v.unknown(),
      v.transform((entry) => (typeof entry === 'string' ? parseJson(entry) : undefined)),
      v.fallback(Site, { domain: '', icon: '', name: '' }),
    ),
  ),
  [...OffsiteLinkWhiteList],
)

/** Tells which links lead to well-known sites, and which to the platform's own pages. */
export class LinkIdentiyServices extends Service {
  /** @offered */
  getLinkParams = getLinkParams
  /** @offered */
  getChannelLinkParams = getChannelLinkParams
  getIdentifiableLinkParams = getIdentifiableLinkParams

  getInnerLinkParseRules(): InnerLinkRules {
    return this.getState().offsiteLink.InnerLinkParseRules ?? {}
  }

  /**
   * Loads which links are known. Without it no link counts as one of the platform's own.
   * @offered
   */
  async getOffsiteLink(): Promise<void> {
    const reply = await replyOf(http.jsonp(getSetting('DOMAINS_CONF')))
    const known = reply?.error === 0 ? reply : undefined
    const { update, updateInnerLinkParseRules } = offsiteLinkSlice.actions
    this.dispatch(update({ IdentifiableOffsiteLink: v.parse(Sites, known?.data) }))
    const rules = v.safeParse(InnerLinkRules, known?.innerData)
    this.dispatch(
      updateInnerLinkParseRules({ InnerLinkParseRules: rules.success ? rules.output : null }),
    )
  }

  /** The only link of a text; empty where it has none or several. */
  commonPreCheck(message: string): string {
    const { urlPattern } = selectMyUserData(this.getState())?.staticConfig ?? {}
    const [link, another] = matchLinks(message, toLinkPattern(urlPattern))
    return link && !another ? link[0] : ''
  }

  /** What the only link of a text leads to, if that is a page of the platform. */
  checkZervaLink(message: string): IdentifiableLinkParams | undefined {
    const link = this.commonPreCheck(message)
    const rule = findRule(link, this.getInnerLinkParseRules())
    if (!rule) return undefined
    defaultLogger.info('A link of the platform', rule)
    const params = this.getIdentifiableLinkParams(link, rule.mode, rule.kind)
    return params && isTarget(params) ? params : undefined
  }

  /** The only link of a text, if it leads to a well-known site. */
  checkOffsiteLink(message: string): string {
    const link = this.commonPreCheck(message)
    return this.getCurrentOffsiteLink(link) ? link : ''
  }

  /** The site with exactly the host of a link. */
  getCurrentOffsiteLink(link: string): OffsiteLink | undefined {
    const host = toAddress(link)?.host
    const sites = this.getState().offsiteLink.IdentifiableOffsiteLink
    return host ? sites.find(({ domain }) => toAddress(domain)?.host === host) : undefined
  }

  /** Whether a link leads to a well-known site, or to a host of the platform's own pages. */
  isKnownHost(link: string): boolean {
    const host = toAddress(link)?.host
    const rules = Object.values(this.getInnerLinkParseRules())
    const isInner = host !== undefined && rules.some(({ hosts }) => hosts.includes(host))
    return isInner || this.getCurrentOffsiteLink(link) !== undefined
  }

  /**
   * The query of the only link of a text, if a game is to be had there.
   * @offered
   */
  checkGameDownloadLink(message: string): Record<string, string> | undefined {
    const address = toAddress(this.commonPreCheck(message))
    if (!address || address.host !== toAddress(getSetting('MAIN_URL'))?.host) return undefined
    const query = Object.fromEntries(address.searchParams)
    return query.actAlias && query.linkIdType === 'game' ? query : undefined
  }

  /**
   * What the server knows of a page of the platform, under the name of its kind.
   * @offered
   */
  async getIdentifiableLinkDetailsRequest(
    firstChannelId: number | string,
    secondChannelId: number | string,
    params?: IdentifiableLinkParams,
  ): Promise<Record<string, unknown> | undefined> {
    const question = params && toQuestion(params)
    if (!question) return undefined
    const { key, name, target } = question
    const fields = { firstChannelId, secondChannelId, param: { [key]: target } }
    const found = await dataOf(operationRequestServices.getIdentifiableLinkDetails(fields))
    const details = found?.[key]?.[0]
    return details === undefined ? undefined : { [name]: details }
  }

  /** @offered */
  getIdentifiableOffsiteLinkDetails = (url: string): Promise<unknown> =>
    dataOf(operationRequestServices.getIdentifiableOffsiteLinkDetails({ url }))

  getCustomCard = (message: Pick<ChatListMessage, 'cloudCustomData'>): unknown =>
    readCustomData(message).customCard

  /**
   * What a message itself says of the page that its link leads to.
   * @offered
   */
  getIdentifiableLinkDetails({
    message,
    identifiableLinkParams: params,
  }: {
    message: Pick<ChatListMessage, 'cloudCustomData'>
    identifiableLinkParams?: IdentifiableLinkParams
  }): unknown {
    return params && isTarget(params) ? this.getCustomCard(message) : undefined
  }
}
