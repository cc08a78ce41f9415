import type { ApiEnvelope } from '#common/webapi/types'
import { http } from '../webapi/http'
import { patience } from '../webapi/patience'
import { answerIn } from '../webapi/replies'

/** A first-level channel as the discovery page shows it. */
export interface DiscoverChannel {
  firstChannelId: number | string
  /** 2 for first-level channels. */
  type?: number
  firstChannelName?: string
  headUrl?: string
  cardBgImage?: string
  firstChannelType?: number
  recommendMsg?: string
  recommendTags?: string[]
  joinNum?: number
  /** 1 once the signed-in user has joined. */
  isJoin?: number
  relateCate2Id?: number | string
}

export interface DiscoverPage {
  hasMore: boolean
  records: DiscoverChannel[]
  /** Why there is no page: without this an empty one is the end of the list. */
  failure?: DiscoverFailure
}

export interface DiscoverFailure {
  /**
   * "signIn" where the server wants to know who asks, "refusal" where it doesn't answer this. The rest
   * may be over in a moment.
   */
  reason: 'network' | 'signIn' | 'refusal'
  /** For the user. */
  text: string
}

export const NETWORK_FAILURE: DiscoverFailure = {
  reason: 'network',
  text: '网络异常，请稍后再试',
}

interface DiscoverReply {
  channelList?: DiscoverChannel[] | null
  topicList?: unknown[] | null
}

const PATH = '/japi/channel/pc/discussion/discover'
const CHANNELS_AND_TOPICS = 3
const PAGE_SIZE = 10
const SIGN_IN_NEEDED = 902

/** Pages of channels worth discovering, counted from 1. */
export class DiscoverService {
  loadDiscoverList(page: number): Promise<DiscoverPage> {
    const params = { page, type: CHANNELS_AND_TOPICS }
    return toPage(http.get(`${PATH}/list`, { params, options: patience }))
  }

  searchDiscoverList(page: number, word: string): Promise<DiscoverPage> {
    const fields = { page, word, type: CHANNELS_AND_TOPICS }
    return toPage(http.post(`${PATH}/search`, fields, { options: patience }))
  }
}

async function toPage(request: Promise<ApiEnvelope<DiscoverReply>>): Promise<DiscoverPage> {
  const reply = await request.catch(() => undefined)
  if (!reply) return { hasMore: false, records: [], failure: NETWORK_FAILURE }
  if (reply.error !== 0) {
    const refusal = reply.error === SIGN_IN_NEEDED ? 'signIn' : 'refusal'
    const reason = answerIn(reply) ? refusal : 'network'
    const text = reply.msg || NETWORK_FAILURE.text
    return { hasMore: false, records: [], failure: { reason, text } }
  }
  const records = reply.data?.channelList ?? []
  const topics = reply.data?.topicList ?? []
  return { hasMore: records.length + topics.length >= PAGE_SIZE, records }
}
