import { ZVIMElemType } from '#common/engines/im-records'
import type { Platform } from '../hosts'
import { newDraft } from './new-draft'

interface Line {
  room: number
  bizType: number
  /** What it tells beside the place and the user's names. */
  data: object
  mentionedUids?: readonly number[]
}

/** Writes into a room what somebody did there. Clients take the line as the notice of it as well. */
export function postLine({ chat, state }: Platform, uid: number, line: Line) {
  const { room, bizType, data, mentionedUids = [] } = line
  const firstChannelId = state.subChannels[room]?.firstChannelId ?? 0
  const describe = (who: number) => {
    const { hashUid = '', nickname = '' } = state.accounts[who] ?? {}
    const channelNickname = state.members[firstChannelId]?.[who]?.nickname ?? ''
    return { hashUid, nickname, channelNickname }
  }
  const mentions = mentionedUids.map(describe)
  const record = { firstChannelId, secondChannelId: room, ...describe(uid) }
  const element = {
    elemType: ZVIMElemType.ZVIM_ELEM_TYPE_CUSTOM,
    msgType: '',
    desc: '',
    data: JSON.stringify({ bizType, data: { ...record, ...data } }),
  } as const
  const atUserList = mentions.map(({ hashUid }) => hashUid)
  const cloudCustomData = mentions.length > 0 ? JSON.stringify(toMarks(mentions)) : ''
  const draft = newDraft({ elements: [element], atUserList, cloudCustomData })
  return chat.post(uid, room, draft, { isSent: false })
}

const toMarks = (mentions: readonly object[]) => ({
  atUserSource: 1,
  atUserOrder: mentions.map((mention, index) => ({ atType: 1, atIndex: index + 1, ...mention })),
})
