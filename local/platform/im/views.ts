import type { ChatEvent, ChatGroup, ChatMessage, ChatTopic, ChatUser } from '#common/im/protocol'
import { addUnread, nothingUnread } from '#common/im/unread'
import { pictureAddress } from '../features/pictures'
import type { Platform } from '../hosts'
import type { FirstChannel, SubChannel } from '../state'
import type { ChatEntry, StoredMessage } from './chat'
import { groupIdOf, messageIdOf, topicIdOf } from './ids'

type Source = Pick<Platform, 'addresses' | 'chat' | 'state'>

const hashIdOf = ({ state }: Source, uid: number) => state.accounts[uid]?.hashUid ?? ''

export function viewUser(source: Source, uid: number, firstChannelId = 0): ChatUser {
  const { addresses, state } = source
  const account = state.accounts[uid]
  return {
    hashId: hashIdOf(source, uid),
    nickname: account?.nickname ?? '',
    avatar: account ? pictureAddress(addresses, account.avatar) : '',
    channelNickname: state.members[firstChannelId]?.[uid]?.nickname ?? '',
  }
}

export function viewMessage(source: Source, message: StoredMessage): ChatMessage {
  const { subChannelId, uid, ...rest } = message
  const firstChannelId = source.state.subChannels[subChannelId]?.firstChannelId ?? 0
  return {
    ...rest,
    id: messageIdOf(subChannelId, message.sequence),
    topicId: topicIdOf(firstChannelId, subChannelId),
    sender: viewUser(source, uid, firstChannelId),
  }
}

export function viewEvent(source: Source, entry: ChatEntry): ChatEvent | undefined {
  if ('message' in entry) return { type: 'message', message: viewMessage(source, entry.message) }
  if ('changed' in entry) {
    const message = source.chat.find(entry.changed.subChannelId, entry.changed.sequence)
    return message && { type: 'change', message: viewMessage(source, message) }
  }
  const { to, announcement } = entry
  const isGroup = typeof to === 'object' && 'firstChannelId' in to
  const reach = isGroup ? { groupId: groupIdOf(to.firstChannelId) } : to === 'all' ? to : 'user'
  return { type: 'announcement', to: reach, announcement }
}

export function viewGroup(source: Source, channel: FirstChannel, reader: number): ChatGroup {
  const { addresses, state } = source
  const members = state.members[channel.id] ?? {}
  return {
    id: groupIdOf(channel.id),
    name: channel.name,
    type: channel.type,
    avatar: pictureAddress(addresses, channel.avatar),
    owner: hashIdOf(source, channel.ownerUid),
    memberCount: Object.keys(members).length,
    self: {
      channelNickname: members[reader]?.nickname ?? '',
      joinedAt: members[reader]?.joinedAt ?? 0,
    },
  }
}

/** What was written before somebody joined counts as read, and so everything for visitors. */
export function viewTopic(source: Source, subChannel: SubChannel, reader: number): ChatTopic {
  const { chat, state } = source
  const { id, firstChannelId, name } = subChannel
  const mark = state.readMarks[reader]?.[id] ?? 0
  const joinedAt = state.members[firstChannelId]?.[reader]?.joinedAt ?? Number.POSITIVE_INFINITY
  const messages = chat.messagesOf(id)
  const isRead = ({ sequence, time }: StoredMessage) => sequence <= mark || time <= joinedAt
  const lastRead = messages.findLastIndex(isRead)
  const unread = nothingUnread()
  const hashId = hashIdOf(source, reader)
  for (const message of messages.slice(lastRead + 1)) {
    addUnread(unread, message, hashIdOf(source, message.uid), hashId)
  }
  const last = messages.at(-1)
  return {
    id: topicIdOf(firstChannelId, id),
    name,
    readSequence: messages[lastRead]?.sequence ?? 0,
    ...(last && { lastMessage: viewMessage(source, last) }),
    unread,
  }
}
