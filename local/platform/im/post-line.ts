import { ZVIMElemType } from '#common/engines/im-records'
import type { Platform } from '../hosts'
import { newDraft } from './new-draft'

interface Line {
  room: number
  bizType: number
  /** What it tells beside the place and the user's names. */
  data: object
}

/** Writes into a room what somebody did there. Clients take the line as the notice of it as well. */
export function postLine({ chat, state }: Platform, uid: number, { room, bizType, data }: Line) {
  const { hashUid, nickname } = state.accounts[uid] ?? {}
  const firstChannelId = state.subChannels[room]?.firstChannelId ?? 0
  const channelNickname = state.members[firstChannelId]?.[uid]?.nickname ?? ''
  const record = { firstChannelId, secondChannelId: room, hashUid, nickname, channelNickname }
  const element = {
    elemType: ZVIMElemType.ZVIM_ELEM_TYPE_CUSTOM,
    msgType: '',
    desc: '',
    data: JSON.stringify({ bizType, data: { ...record, ...data } }),
  } as const
  return chat.post(uid, room, newDraft({ elements: [element] }), { isSent: false })
}
