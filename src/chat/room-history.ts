import { firstValueFrom } from 'rxjs'
import { MSG_TYPE, NO_MERGE_MSG_TYPE } from '../im/element-numbers'
import { TimServices } from '../im/tim-services'
import { fillChatPort } from '../members/chat-port'
import { fillMessageListPort, type messageListPort } from '../messages/message-list-port'
import { MessageOrigin } from '../messages/message-origin'
import { getSingleInstance } from '../services/service-look-up'
import { requestServices } from './chat-content-request-services'
import { ChatContentServices } from './chat-content-services'
import { chatMessageService } from './chat-message-service'
import { EditorServices } from './editor-services'
import { MessageSender } from './input/send-message'
import type { MessageUpdate, UpdateKind } from './list/updates'
import { keysOf } from './page-enrichment'
import { asMessage } from './pins/pinned-message'
import { TopMessageServices } from './pins/top-message-services'
import { showImagePreview } from './room-pictures'

fillMessageListPort({
  jumpTo(sequence) {
    getSingleInstance(TopMessageServices).closeExpandPanel()
    requestServices.getAssignSequenceList(sequence)
  },
  showPicture: (id, origin) =>
    origin === MessageOrigin.TopPanel
      ? getSingleInstance(TopMessageServices).showImagePreview(id)
      : showImagePreview(id),
  pin: (pin) => getSingleInstance(TopMessageServices).checkSetTop(pin),
  unpin: (pin) => getSingleInstance(TopMessageServices).cancelTop(pin),
  keepNewestInView(id) {
    const { messageList, isLastPage } = chatMessageService.getData()
    if (isLastPage && messageList.at(-1)?.ID === id) chatMessageService.goToBottom()
  },
  findMessage: (sequence) => requestServices.findQuoted(sequence),
  async findCurrent(sequence) {
    const message = await requestServices.findQuoted(sequence)
    if (!message) return undefined
    const { emoSeqList: _, ...cards } = keysOf([message])
    const page = requestServices.getHistoryMergeData({ ...cards, listData: [message] })
    return (await firstValueFrom(page)).map(asMessage)[0]
  },
  reply: (message) => getSingleInstance(EditorServices).reply(message),
  resend: (id) =>
    getSingleInstance(EditorServices).resend(chatMessageService.getMessageInstance(id)),
  findShown: (id) => chatMessageService.getMessageDataById(id) ?? undefined,
  sendCard({ content, sender, ...room }) {
    const payload = { data: JSON.stringify(content) }
    const customData = { msgMergeType: [Number(NO_MERGE_MSG_TYPE)] }
    const card = { type: MSG_TYPE.TIMCustomElem, payload, customData }
    return getSingleInstance(MessageSender).send(card, room, sender)
  },
  showRevoked: (place, cloudCustomData) => change(place, { cloudCustomData }, 'revoke'),
  showReaction: (place, ownReaction) => change(place, { ownReaction }, 'ownReaction'),
})

fillChatPort({
  mention: (member) =>
    getSingleInstance(EditorServices).setState('atSomeone', { ...member, prefix: '@' }),
})

type Place = Parameters<typeof messageListPort.showRevoked>[0]

/** Answers may come when another room is open, whose messages have the same sequences. */
function change({ message, secondChannelId }: Place, changes: MessageUpdate, kind: UpdateKind) {
  if (requestServices.secondChannelId !== secondChannelId) return
  const { ID, sequence } = message
  const update = { ID, sequence, ...changes }
  getSingleInstance(ChatContentServices).updateOneMessageInList(update, kind)
}

/** Marks the room that is open now as read. One that belongs to another channel is read there. */
export function roomReader(): () => void {
  const { firstChannelId, secondChannelId } = requestServices
  return () => getSingleInstance(TimServices).setMessageRead(firstChannelId, secondChannelId)
}
