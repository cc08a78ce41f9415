import { EnumBizType } from '#common/biz-types'
import { TYPES } from '#common/im/types'
import { textOf } from '../values/foreign'
import type { ChatListMessage } from './chat-list-message'
import { isSticker, readBizData, readCustomData } from './custom-data'
import { drawnLine, toDoLine } from './system-hint'
import { describeCollectionForm, describeDeclare, describeDriveBlack } from './text/custom-payloads'

type Message = Pick<ChatListMessage, 'type' | 'payload' | 'cloudCustomData' | 'atUserList'>

/** What is said of a kind of message where it isn't drawn; nothing where it isn't told. */
interface Words {
  quoted?: (message: Message) => string
  /** In one line, among the room's pinned messages. */
  pinned?: (message: Message) => string
  /** In the tray and in notices. */
  notified?: (message: Message, nick: string) => string
}

const always = (text: string): Words => ({
  quoted: () => text,
  pinned: () => text,
  notified: (_message, nick) => `${nick}: ${text}`,
})

const dataOf = (message: Message) => readBizData(message).data
const memberName = ({ channelNickName, nickname }: Record<string, unknown>, nick: string) =>
  textOf(channelNickName) || textOf(nickname) || nick

const WORDS = {
  text: {
    quoted: (message) =>
      message.payload?.text || (readCustomData(message).defaultDisplayText ?? ''),
    pinned: ({ payload }) => payload?.text ?? '',
    notified: ({ payload }, nick) => `${nick}: ${payload?.text ?? ''}`,
  },
  image: always('[图片]'),
  sticker: always('[表情]'),
  video: always('[视频]'),
  audio: { notified: always('[语音]').notified },
  file: { notified: always('[文件]').notified },
  location: { notified: always('[定位]').notified },
  lottery: {
    quoted: () => '[抽奖活动]',
    pinned: (message) => textOf(dataOf(message).lotteryDesc),
    notified(message, nick) {
      const data = dataOf(message)
      const text = textOf(data.lotteryDesc) + (textOf(data.replyDes) || '[抽奖]')
      return `${memberName(data, nick)}: ${text}`
    },
  },
  collectionForm: {
    quoted: () => '[信息收集表]',
    pinned: (message) => describeCollectionForm(message, ' ') ?? '',
    notified: (message, nick) => `${nick}: ${textOf(dataOf(message).title)}[信息收集]`,
  },
  driveBlack: {
    quoted: () => '[一键上车]',
    pinned: (message) => describeDriveBlack(message, ' ') ?? '',
  },
  declare: {
    quoted: () => '[表态认领身份组]',
    pinned: (message) => describeDeclare(message) ?? '',
  },
  lotteryResult: {
    notified: (message, nick) => drawnLine(dataOf(message), memberName(dataOf(message), nick)),
  },
  toDo: {
    notified: (message, nick) =>
      `${toDoLine(dataOf(message), memberName(dataOf(message), nick))}待办`,
  },
} satisfies Record<string, Words>

export type MessageKind = keyof typeof WORDS

const KINDS: Readonly<Record<string, MessageKind>> = {
  [TYPES.MSG_TEXT]: 'text',
  [TYPES.MSG_IMAGE]: 'image',
  [TYPES.MSG_FACE]: 'sticker',
  [TYPES.MSG_VIDEO]: 'video',
  [TYPES.MSG_AUDIO]: 'audio',
  [TYPES.MSG_FILE]: 'file',
  [TYPES.MSG_LOCATION]: 'location',
}

const CUSTOM_KINDS: Readonly<Record<number, MessageKind>> = {
  [EnumBizType.LotteryStart]: 'lottery',
  [EnumBizType.LotteryMessage]: 'lotteryResult',
  [EnumBizType.CollectionForm]: 'collectionForm',
  [EnumBizType.DriveBlack]: 'driveBlack',
  [EnumBizType.Declare]: 'declare',
  [EnumBizType.TodoReminder]: 'toDo',
}

/** Nothing for custom messages that this client doesn't know. */
export const kindOf = (message: Message): MessageKind | undefined =>
  isSticker(message) ? 'sticker' : sentKindOf(message)

/** Some stickers are sent as pictures. */
const sentKindOf = (message: Message) =>
  KINDS[message.type ?? ''] ?? CUSTOM_KINDS[readBizData(message).bizType ?? 0]

const wordsOf = (kind: MessageKind | undefined): Words => (kind ? WORDS[kind] : {})

/** A message in a few words, as quotes have it. */
export function summaryOf(message: Message): string {
  const { quoted } = wordsOf(kindOf(message))
  return quoted ? quoted(message) : message.type === TYPES.MSG_CUSTOM ? '[抽奖活动]' : ''
}

/** A pinned message in one line. */
export function describePinned(message: Message): string {
  const text = wordsOf(kindOf(message)).pinned?.(message)
  return text?.trim() ? text : (readCustomData(message).defaultDisplayText ?? '')
}

/** Nothing for kinds of messages that nobody is told of. */
export const notifiedText = (message: Message & { nick: string }): string | undefined =>
  wordsOf(sentKindOf(message)).notified?.(message, message.nick)
