import type { Node } from 'prosemirror-model'
import { MSG_AT_ALL, MSG_AT_IDENTITY_GROUP } from '#common/engines/im-records'
import { MSG_TYPE } from '../../im/element-numbers'
import type { ChatListMessage } from '../../messages/chat-list-message'
import type { MessageReply } from '../../messages/custom-data'
import { summaryOf } from '../../messages/message-kinds'
import type { AnchorEntry, MentionEntry, TextMarks } from '../../messages/text/parts'
import { reverseEscapeChar } from '../../text/entities'
import { getDomText, type MentionChip, readChip, schema } from './content'

export interface EditorValue {
  type: typeof MSG_TYPE.TIMTextElem | typeof MSG_TYPE.CustomTextAtElem
  payload: { text: string; atUserList?: string[] }
  customData: TextMarks & { messageReply?: MessageReply }
}

/** The message that a text answers. */
export interface ReplyContext {
  /** Of its sender. */
  channelNickname: string
  message?: ChatListMessage | undefined
}

/** Everybody, as an entry of the mention list and as a mentioned name. */
export const ALL_THE_PEOPLE = { hashUid: MSG_AT_ALL, nickname: '全体成员', headUrl: '' }

/** What is sent for the editor's content. */
export function getEditorValue(content: Node, reply: ReplyContext): EditorValue {
  const mentions: { id: string; entry: MentionEntry }[] = []
  const anchors: AnchorEntry[] = []
  let hasChips = false
  // Readers find a mention by counting: each "@" of the text is one, a chip is one whatever its name.
  let nextIndex = 1
  content.forEach((node) => {
    if (node.isText) nextIndex += (node.text ?? '').split('@').length - 1
    if (node.type !== schema.nodes.chip) return
    hasChips = true
    const chip = readChip(node)
    if (chip.prefix === '#') anchors.push(toAnchor(chip))
    else mentions.push({ id: chip.id, entry: toMention(chip, nextIndex++) })
  })

  const payload: EditorValue['payload'] = { text: getDomText(content) }
  const customData: EditorValue['customData'] = { atUserSource: 1 }
  if (mentions.length > 0) {
    payload.atUserList = mentions.map(({ id }) => id)
    customData.atUserOrder = mentions.map(({ entry }) => entry)
    customData.atUsers = Object.fromEntries(
      mentions.map(({ id, entry }) => [
        entry.atType === 2 ? ALL_THE_PEOPLE.nickname : entry.nickname,
        id,
      ]),
    )
  }
  if (anchors.length > 0) customData.linkTargetTopic = anchors
  if (reply.message?.ID) customData.messageReply = toReply(reply.message, reply.channelNickname)
  const type = hasChips ? MSG_TYPE.CustomTextAtElem : MSG_TYPE.TIMTextElem
  return { type, payload, customData }
}

function toMention({ id, name, channelNickname }: MentionChip, atIndex: number): MentionEntry {
  const names = {
    nickname: reverseEscapeChar(name),
    channelNickname: reverseEscapeChar(channelNickname),
  }
  if (id.startsWith(MSG_AT_IDENTITY_GROUP)) {
    const identityId = id.slice(MSG_AT_IDENTITY_GROUP.length)
    return { atType: 3, atIndex, hashUid: MSG_AT_ALL, ...names, identityId }
  }
  return { atType: id === MSG_AT_ALL ? 2 : 1, atIndex, hashUid: id, ...names }
}

const toAnchor = ({ fid, id, name, linktype }: MentionChip): AnchorEntry => ({
  firstChannelId: fid,
  secondChannelId: id,
  name: reverseEscapeChar(name),
  type: linktype,
})

const toReply = (message: ChatListMessage, channelNickname: string): MessageReply => ({
  msgId: message.ID,
  summary: summaryOf(message),
  nickName: message.nick,
  channelNickname,
  msgType: MSG_TYPE[message.type as keyof typeof MSG_TYPE],
  seq: Number(message.sequence || 0),
})
