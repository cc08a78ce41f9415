import { BAD_REQUEST, Refusal } from '../envelope'
import type { Platform } from '../hosts'
import type { Member, SubChannel } from '../state'
import { indexOfSequence, type StoredMessage } from './chat'
import { groupIdOf, readMessageId, subChannelOf, topicIdOf } from './ids'
import type { RequestAnswer, RequestName, RequestValue } from './protocol'
import { revokeMessage } from './revoke'
import { slowModeFor } from './slow-mode'
import { viewGroup, viewMessage, viewTopic } from './views'

/** Codes of refused sends that clients know. */
const NO_MEMBER = 10100
const TOO_SOON = 10104

const REVOCABLE_FOR = 60_000

type Answers = {
  [Name in Exclude<RequestName, 'signIn'>]: (
    uid: number,
    value: RequestValue<Name>,
  ) => RequestAnswer<Name>
}

/** What signed-in engines ask about their user's groups, topics and messages. */
export function answerRequests(platform: Platform): Answers {
  const { chat, state } = platform

  const findMember = (firstChannelId: number, uid: number): Member | undefined =>
    state.members[firstChannelId]?.[uid]

  /** With the channels that the user has joined, each with the user as its member. */
  const joinedBy = (uid: number) =>
    Object.values(state.firstChannels).flatMap((channel) => {
      const member = findMember(channel.id, uid)
      return member ? [{ channel, member }] : []
    })

  const topicsOf = (uid: number) =>
    joinedBy(uid).flatMap(({ channel, member }) =>
      Object.values(state.subChannels)
        .filter(({ firstChannelId }) => firstChannelId === channel.id)
        .map((subChannel) => ({ subChannel, member })),
    )

  function enter(topicId: string, uid: number): SubChannel {
    const subChannel = state.subChannels[subChannelOf(topicId)]
    if (!subChannel) throw new Refusal(BAD_REQUEST, '该子频道不存在')
    if (!findMember(subChannel.firstChannelId, uid)) {
      throw new Refusal(NO_MEMBER, '你还不是频道成员')
    }
    return subChannel
  }

  function findMessage(id: string, uid: number): StoredMessage | undefined {
    const { subChannelId, sequence } = readMessageId(id)
    const firstChannelId = state.subChannels[subChannelId]?.firstChannelId ?? 0
    return findMember(firstChannelId, uid) && chat.find(subChannelId, sequence)
  }

  return {
    groups: (uid) =>
      joinedBy(uid).map(({ channel, member }) => viewGroup(platform, channel, member)),

    topics: (uid, { groupId }) =>
      topicsOf(uid)
        .filter(({ subChannel }) => !groupId || groupIdOf(subChannel.firstChannelId) === groupId)
        .map(({ subChannel, member }) => viewTopic(platform, subChannel, member)),

    history(uid, { topicId, from, count }) {
      const messages = chat.messagesOf(enter(topicId, uid).id)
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
      const subChannel = enter(topicId, uid)
      const earlier = chat.findDraft(uid, draft.random)
      const limit = slowModeFor(chat, subChannel, uid)?.slowSpeedLimitTime ?? 0
      if (!earlier && limit > Date.now() / 1000) throw new Refusal(TOO_SOON, '发言过快，请稍后再试')
      const message = earlier ?? chat.post(uid, subChannel.id, draft)
      const slowMode = slowModeFor(chat, subChannel, uid)
      return {
        message: viewMessage(platform, message),
        ...(slowMode && { result: JSON.stringify(slowMode) }),
      }
    },

    revoke(uid, id) {
      const message = findMessage(id, uid)
      if (message?.uid !== uid) throw new Refusal(BAD_REQUEST, '只能撤回自己的消息')
      if (!message.isRevoked && Date.now() - message.time > REVOCABLE_FOR) {
        throw new Refusal(BAD_REQUEST, '该条消息已超过1分钟，无法撤回')
      }
      revokeMessage(platform, message, uid)
      return viewMessage(platform, message)
    },

    markRead(uid, { id, position }) {
      const marked = topicsOf(uid).filter(({ subChannel }) => {
        const { firstChannelId } = subChannel
        return [groupIdOf(firstChannelId), topicIdOf(firstChannelId, subChannel.id)].includes(id)
      })
      state.readMarks[uid] ??= {}
      const marks = state.readMarks[uid]
      for (const { subChannel } of marked) {
        const last = chat
          .messagesOf(subChannel.id)
          .findLast((message) => chat.positionOf(message) <= position)
        marks[subChannel.id] = Math.max(marks[subChannel.id] ?? 0, last?.sequence ?? 0)
      }
      return marked.map(({ subChannel, member }) => viewTopic(platform, subChannel, member))
    },

    signOfLife: (uid, presence) => void chat.presence.set(uid, presence),
  }
}
