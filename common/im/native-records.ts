/*
 * Translates between the engine's records, which hold bytes and 64-bit integers, and the JSON form
 * that the platform keeps. toPlain goes one way for any record by walking it recursively. The
 * toNative functions go back field by field, since the plain form no longer tells which text was
 * bytes or which number was a bigint. toNativeMessage sends its elements through toNativeElement;
 * groups and members are built on their own.
 */
import {
  type NativeElement,
  type NativeGroupInfo,
  type NativeGroupMember,
  type NativeIMMessage,
  ZVIMElemType,
  ZVIMMessageStatus,
} from '../engines/im-records'
import type { ChatGroup, ChatMessage, ChatUser, Plain } from './protocol'
import { toBytes, toText } from './utf8'

/** The form in which the platform keeps what a record holds. */
export function toPlain<Value>(value: Value): Plain<Value> {
  const plain = (inner: unknown): unknown => {
    // Exact only up to 2^53 - 1: 9007199254740993n becomes 9007199254740992.
    if (typeof inner === 'bigint') return Number(inner)
    // Must come before the object case, which would turn the bytes of "Hi" into the record { 0:
    // 72, 1: 105 }.
    if (inner instanceof Uint8Array) return toText(inner)
    if (Array.isArray(inner)) return inner.map(plain)
    if (typeof inner !== 'object' || inner === null) return inner
    return Object.fromEntries(Object.entries(inner).map(([key, each]) => [key, plain(each)]))
  }
  return plain(value) as Plain<Value>
}

function toNativeElement(element: Plain<NativeElement>): NativeElement {
  switch (element.elemType) {
    case ZVIMElemType.ZVIM_ELEM_TYPE_CUSTOM: {
      const { data = '', extension = '' } = element
      return { ...element, data: toBytes(data), extension: toBytes(extension) }
    }
    case ZVIMElemType.ZVIM_ELEM_TYPE_FACE:
      return { ...element, data: toBytes(element.data ?? '') }
    case ZVIMElemType.ZVIM_ELEM_TYPE_IMAGE: {
      // BigInt throws on a fraction or a missing size, and the whole message then fails to
      // convert.
      const imageList = element.imageList.map((image) => ({ ...image, size: BigInt(image.size) }))
      return { ...element, imageList }
    }
    case ZVIMElemType.ZVIM_ELEM_TYPE_VIDEO: {
      const { videoSize, snapshotSize } = element
      return { ...element, videoSize: BigInt(videoSize), snapshotSize: BigInt(snapshotSize) }
    }
    default:
      // The compiler accepts this only while the remaining kinds hold neither bytes nor bigints.
      return element
  }
}

export function toNativeMessage(message: ChatMessage): NativeIMMessage {
  const { sender, isRevoked = false } = message
  // For the nickname "Bo", senderCustomInfo becomes the bytes of {"channelNickname":"Bo"}; an
  // empty nickname skips the JSON and gives no bytes.
  const { channelNickname } = sender
  return {
    msgID: message.id,
    seq: BigInt(message.sequence),
    random: BigInt(message.random),
    sender: sender.hashId,
    nickName: sender.nickname,
    faceURL: sender.avatar,
    timestamp: BigInt(message.time),
    clientTs: BigInt(message.clientTime),
    priority: message.priority,
    status: isRevoked
      ? ZVIMMessageStatus.ZVIM_MSG_STATUS_LOCAL_REVOKED
      : ZVIMMessageStatus.ZVIM_MSG_STATUS_SEND_SUCC,
    groupID: message.topicId,
    groupAtUserList: message.atUserList,
    cloudCustomData: toBytes(message.cloudCustomData),
    senderCustomInfo: toBytes(channelNickname && JSON.stringify({ channelNickname })),
    isRevoke: isRevoked,
    elemList: message.elements.map(toNativeElement),
  }
}

export const toNativeMember = (user: ChatUser): NativeGroupMember => ({
  userID: user.hashId,
  nickName: user.nickname,
  faceURL: user.avatar,
  nameCard: user.channelNickname,
})

const MEMBER = 0
const OWNER = 1
const MOST_MEMBERS = 100_000

/**
 * joinedAt is in milliseconds, joinTime in whole seconds: 1700000000999 gives 1700000000. The role
 * depends on the reader, so the record fits that one user.
 */
export function toNativeGroup(group: ChatGroup, reader: string): NativeGroupInfo {
  const { self } = group
  return {
    groupID: group.id,
    groupType: group.type,
    groupName: group.name,
    notification: '',
    introduction: '',
    faceURL: group.avatar,
    allMuted: 0,
    owner: group.owner,
    memberCount: group.memberCount,
    maxMemberCount: MOST_MEMBERS,
    isSupportTopic: 1,
    selfInfo: {
      nameCard: self.channelNickname,
      joinTime: Math.floor(self.joinedAt / 1000),
      role: group.owner === reader ? OWNER : MEMBER,
      messageRemindType: 0,
      // Only topics have messages.
      readedSequence: 0n,
      excludedUnreadSequenceList: [],
    },
    groupCustomField: [],
  }
}
