/*
 * Answers the PC client's discovery list and its search, both through `answer`. Channels and
 * topics that match are mixed into one sequence, one page is cut out of it, and the page is split
 * again into the two lists that the client gets. Nothing is remembered between requests, so a page
 * reflects the state at that moment and entries may move from one page to another.
 */
import * as v from 'valibot'
import { callerOf } from '../callers'
import { success } from '../envelope'
import { Id } from '../field-types'
import { checkFields } from '../fields'
import type { Feature } from '../hosts'
import type { FirstChannel, State, Topic } from '../state'
import { pictureAddress } from './pictures'

const PATH = '/japi/channel/pc/discussion/discover'
const PAGE_SIZE = 10
const CHANNEL = 2

const Page = v.object({ page: Id, type: v.literal('3') })
const Search = v.object({ ...Page.entries, word: v.string() })

/** Channels that introduce themselves, and topics, for those who look for company. */
export const discovery: Feature = {
  pc(host, { addresses, state }) {
    host.get(`${PATH}/list`, (request) => {
      const { page } = checkFields(Page, request.query)
      return success(answer(page, '', callerOf(state, request)))
    })
    host.post(`${PATH}/search`, (request) => {
      const { page, word } = checkFields(Search, request.body)
      // A word of nothing but spaces is trimmed to nothing, and then every introduced channel and
      // every topic matches.
      return success(answer(page, word.trim(), callerOf(state, request)))
    })

    function answer(page: number, word: string, uid?: number) {
      const channels = findChannels(state, word).map((channel) => card(channel, uid))
      const topics = state.topics.filter(({ name }) => name.includes(word))
      // A page counts channels and topics together. With 8 channels and 4 topics, page 1 holds 8
      // channels and 2 topics, and page 2 the other 2 topics. A page past the end gives two empty
      // lists.
      const entries = mix(channels, topics).slice((page - 1) * PAGE_SIZE, page * PAGE_SIZE)
      // Told apart by this key alone, so a topic must never carry a `firstChannelId`.
      const isChannel = (entry: object) => 'firstChannelId' in entry
      return {
        channelList: entries.filter(isChannel),
        topicList: entries.filter((entry) => !isChannel(entry)),
      }
    }

    // Callers who aren't known are looked up as user 0, which gives `isJoin` 0 as long as no
    // member has that id.
    function card({ id, name, type, avatar, banner }: FirstChannel, uid = 0) {
      const introduction = state.introductions[id]
      return {
        type: CHANNEL,
        firstChannelId: id,
        firstChannelName: name,
        firstChannelType: type,
        headUrl: pictureAddress(addresses, avatar),
        cardBgImage: pictureAddress(addresses, banner),
        recommendMsg: introduction?.message,
        recommendTags: introduction?.tags,
        relateCate2Id: introduction?.categoryId,
        joinNum: countMembers(state, id),
        isJoin: state.members[id]?.[uid] ? 1 : 0,
      }
    }
  },
}

/** The largest first. */
const findChannels = (state: State, word: string): FirstChannel[] =>
  Object.values(state.firstChannels)
    .filter(({ id, name }) => {
      // A channel without an introduction is left out even if its name matches. The word may stand
      // in the name or in any tag, and case counts.
      const introduction = state.introductions[id]
      return introduction && [name, ...introduction.tags].some((text) => text.includes(word))
    })
    .sort((one, other) => countMembers(state, other.id) - countMembers(state, one.id))

/**
 * Adds the audience from the introduction to the real members: 500 and 3 make 503. Sorting and
 * `joinNum` both use it, so the order agrees with the numbers shown.
 */
const countMembers = ({ introductions, members }: State, id: number) =>
  (introductions[id]?.audience ?? 0) + Object.keys(members[id] ?? {}).length

/** A topic after every fourth channel; what is left over at the end. */
function mix<Channel>(channels: Channel[], topics: Topic[]): (Channel | Topic)[] {
  // A copy, because `splice` below takes topics out of it. Once it is empty, `splice` yields
  // nothing and a fourth channel simply stands alone.
  const left = [...topics]
  const mixed = channels.flatMap((channel, index) =>
    index % 4 === 3 ? [channel, ...left.splice(0, 1)] : [channel],
  )
  return [...mixed, ...left]
}
