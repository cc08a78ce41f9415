import type { Draft, RequestAnswer, RequestName, RequestValue } from '#common/im/protocol'
import { BAD_REQUEST, Refusal } from '../envelope'
import { checkFields } from '../fields'
import type { Platform } from '../hosts'
import { findStarted } from '../lotteries'
import { mustView, rightsIn, viewableIn } from '../rights'
import type { SubChannel } from '../state'
import { indexOfSequence, type StoredMessage } from './chat'
import {
  firstChannelOf,
  groupIdOf,
  groupOfTopic,
  readMessageId,
  subChannelOf,
  topicIdOf,
} from './ids'
import { type ImPath, pathOf } from './paths'
import { requestValues } from './request-values'
import { mustRevoke, revokeMessage } from './revoke'
import { slowModeFor } from './slow-mode'
import { mustBeClean, mustSpeak } from './speaking'
import { viewGroup, viewMessage, viewTopic } from './views'

type Answers = {
  [Name in Exclude<RequestName, 'signIn'>]: (
    uid: number,
    value: RequestValue<Name>,
  ) => RequestAnswer<Name>
}

/** Answers what signed-in engines ask about groups, topics and messages. */
export function answerRequests(platform: Platform, path: ImPath) {
  const answers = answersOf(platform, path)
  return (uid: number, name: string, value: unknown): unknown => {
    if (!Object.hasOwn(answers, name)) throw new Refusal(BAD_REQUEST, `没有此操作：${name}`)
    const known = name as keyof Answers
    const answer = answers[known] as (uid: number, value: unknown) => unknown
    return answer(uid, checkFields(requestValues[known], value))
  }
}

function answersOf(platform: Platform, path: ImPath): Answers {
  const { chat, state } = platform

  const joinedBy = (uid: number) =>
    Object.values(state.firstChannels).filter(({ id }) => state.members[id]?.[uid])

  const topicIdFor = ({ id, firstChannelId }: SubChannel) => topicIdOf(firstChannelId, id)

  /** What the user may view of it: the topic of this id, or all topics of the group of this id. */
  const subChannelsOf = (id: string, uid: number) =>
    viewableIn(state, uid, firstChannelOf(groupOfTopic(id))).filter(
      (each) => groupOfTopic(id) === id || topicIdFor(each) === id,
    )

  const isServedHere = ({ firstChannelId }: SubChannel) =>
    pathOf(state, { firstChannelId }) === path

  function findSubChannel(topicId: string): SubChannel {
    const subChannel = state.subChannels[subChannelOf(topicId)]
    if (subChannel && isServedHere(subChannel)) return subChannel
    throw new Refusal(BAD_REQUEST, '该子频道不存在')
  }

  function findMessage(id: string, uid: number): StoredMessage | undefined {
    const { subChannelId, sequence } = readMessageId(id)
    const subChannel = state.subChannels[subChannelId]
    if (!subChannel || !isServedHere(subChannel)) return undefined
    return rightsIn(state, uid, subChannel).mayView ? chat.find(subChannelId, sequence) : undefined
  }

  function postNew(uid: number, subChannel: SubChannel, draft: Omit<Draft, 'topicId'>) {
    mustSpeak(state, chat, uid, subChannel)
    mustBeClean(draft, state.firstChannels[subChannel.firstChannelId])
    const lottery = findStarted(state, uid, subChannel.id, draft)
    const message = chat.post(uid, subChannel.id, draft)
    if (lottery) lottery.sequence = message.sequence
    return message
  }

  return {
    groups: (uid) => joinedBy(uid).map((channel) => viewGroup(platform, channel, uid)),

    topics: (uid, { groupId }) =>
      (groupId ? [groupId] : joinedBy(uid).map(({ id }) => groupIdOf(id)))
        .flatMap((id) => subChannelsOf(id, uid))
        .map((subChannel) => viewTopic(platform, subChannel, uid)),

    history(uid, { topicId, from, count }) {
      const subChannel = findSubChannel(topicId)
      mustView(state, uid, subChannel)
      const messages = chat.messagesOf(subChannel.id)
      const start = from?.isNewer
        ? indexOfSequence(messages, from.sequence)
        : indexOfSequence(messages, (from?.sequence ?? Number.POSITIVE_INFINITY) + 1) - count
      return messages
        .slice(Math.max(0, start), Math.max(0, start + count))
        .map((message) => viewMessage(platform, message))
    },

    find: (uid, ids) =>
      ids
        .map((id) => findMessage(id, uid))
        .filter((message) => message !== undefined)
        .map((message) => viewMessage(platform, message)),

    send(uid, { topicId, ...draft }) {
      const subChannel = findSubChannel(topicId)
      const message = chat.findDraft(uid, draft.random) ?? postNew(uid, subChannel, draft)
      const slowMode = slowModeFor(state, chat, subChannel, uid)
      return {
        message: viewMessage(platform, message),
        ...(slowMode && { result: JSON.stringify(slowMode) }),
      }
    },

    revoke(uid, id) {
      const message = findMessage(id, uid)
      mustRevoke(message, uid)
      revokeMessage(platform, message, uid)
      return viewMessage(platform, message)
    },

    markRead(uid, { id, position }) {
      state.readMarks[uid] ??= {}
      const marks = state.readMarks[uid]
      const marked = subChannelsOf(id, uid).filter(isServedHere)
      for (const subChannel of marked) {
        const last = chat
          .messagesOf(subChannel.id)
          .findLast((message) => chat.positionOf(message) <= position)
        marks[subChannel.id] = Math.max(marks[subChannel.id] ?? 0, last?.sequence ?? 0)
      }
      return marked.map((subChannel) => viewTopic(platform, subChannel, uid))
    },

    signOfLife(uid, presence) {
      if (presence) chat.hearLife(uid, presence)
    },
  }
}
