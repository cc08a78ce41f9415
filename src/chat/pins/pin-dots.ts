import { dot, streamDot } from '../../analytics/dots'
import { selectGroupBySubChannelId } from '../../channels/rooms/sub-channel-views'
import { selectSubChannelInfoById } from '../../channels/rooms/sub-channels'
import type { ChatListMessage } from '../../messages/chat-list-message'
import { getStore } from '../../store/app-store'

interface Room {
  firstChannelId: number
  secondChannelId: number
}

interface Pin extends Room {
  msgSeq: number
}

/** What the user was asked: to pin, to replace a pin, to pin again, to take the pin away. */
type Question = '1' | '2' | '3' | '4'

const CLICK = 1
const EXPOSURE = 3

const QUESTION = '20010220200X'
const PANEL_QUESTION = '20010220200Z'
const BAR = '200500J02002'
const ACTION = '200500J0100M'
const PANEL_ACTION = '20010220200Y'
const LEAVE_TO_ORIGINAL = '7'

const describe = ({ firstChannelId, secondChannelId }: Room) => ({
  _pinid: String(firstChannelId || 0),
  _s_pinid: String(secondChannelId || 0),
})

const groupOf = ({ secondChannelId }: Room) =>
  String(selectGroupBySubChannelId(getStore().getState(), secondChannelId) ?? '')

const describeMessage = (room: Room, { ID }: ChatListMessage) => ({
  ...describe(room),
  _m_id: ID,
  _group_id: groupOf(room),
})

const describeAction = (room: Room, message: ChatListMessage) => {
  const info = selectSubChannelInfoById(getStore().getState(), room.secondChannelId)
  return {
    ...describeMessage(room, message),
    _act_type: LEAVE_TO_ORIGINAL,
    _zpindao_type: String(info?.secondChannelType ?? ''),
  }
}

const toAnswer = (isMeant: boolean) => (isMeant ? '1' : '2')

const send = (action_code: string, ext: Record<string, string>, event_id = CLICK) =>
  streamDot.report(action_code, event_id, ext)

/** What users do with pinned messages. */
export const pinDots = {
  asked: (pin: Pin, kind: Question) =>
    send(QUESTION, { ...describe(pin), _cont_type: kind }, EXPOSURE),
  answered: (pin: Pin, kind: Question, isMeant: boolean) =>
    send(QUESTION, { ...describe(pin), _com_id: toAnswer(isMeant), _cont_type: kind }),
  /** To take the pin away, or an earlier one out of the list. */
  answeredInPanel: (pin: Pin, kind: '1' | '2', isMeant: boolean) =>
    send(PANEL_QUESTION, {
      ...describe(pin),
      _seq: String(pin.msgSeq),
      _com_id: toAnswer(isMeant),
      _cont_type: kind,
    }),
  barShown: (room: Room, message: ChatListMessage) =>
    dot.expose(BAR, describeMessage(room, message)),
  barClicked: (room: Room, message: ChatListMessage) =>
    dot.click(BAR, { ...describeMessage(room, message), _act_type: '1' }),
  barClosed: (room: Room, message: ChatListMessage) =>
    dot.click(BAR, { ...describeMessage(room, message), _act_type: '2' }),
  earlierPinShown: (room: Room, message: ChatListMessage) =>
    send('110102202007', describeMessage(room, message), EXPOSURE),
  actionsShown: (room: Room, message: ChatListMessage) =>
    dot.view(ACTION, describeAction(room, message)),
  originalOpened: (room: Room, message: ChatListMessage) =>
    dot.click(ACTION, describeAction(room, message)),
  /** 1: its original was opened, 2: it was taken out of the list, 3: it was no longer pinned. */
  panelClicked: (room: Room, { ID, sequence }: ChatListMessage, kind: '1' | '2' | '3') =>
    send(PANEL_ACTION, { ...describe(room), _seq: String(sequence), _m_id: ID, _cont_type: kind }),
  panelToggled: ({ firstChannelId, secondChannelId }: Room) =>
    send('170102203004', { __pinid: String(firstChannelId), _s_pinid: String(secondChannelId) }),
}
