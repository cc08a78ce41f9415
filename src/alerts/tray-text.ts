import { isPlainObject } from 'es-toolkit'
import type { TrayNotice } from '#common/ipc/tray'
import { IM } from '../im/im-constants'
import type { ImMessage } from '../im/im-records'
import { notifiedText } from '../messages/message-kinds'
import { lineOf } from '../values/foreign'

/** A message as the tray and notices tell of it. */
export interface TrayMessageSummary extends Pick<TrayNotice, 'text' | 'type' | 'atSubjectName'> {
  sequence: number | undefined
}

/** Who is looking: mentions count for him and his identity groups. */
export interface Reader {
  timUid: string | undefined
  /** Ids of his identity groups in the channel. */
  identityList: readonly unknown[]
}

type Fields = Record<string, unknown>

const EVERYBODY = '__kImSDK_MesssageAtALL__'
const IDENTITY_GROUP = '__kImSDK_MesssageAtCustom__I_'

/**
 * Nothing for kinds of messages that nobody is told of in words. Fails where what travels with the
 * message can't be read.
 */
export function transformMessageToTrayMessage(
  message: ImMessage,
  reader: Reader,
): TrayMessageSummary | undefined {
  const customData = JSON.parse(message.cloudCustomData || '{}')
  const text = lineOf(notifiedText(message))
  if (!text) return undefined
  const plain = { text, type: 0, atSubjectName: '', sequence: message.sequence } as const
  if (message.type !== IM.TYPES.MSG_TEXT) return plain
  return { ...plain, ...findMention(message.atUserList ?? [], customData, reader) }
}

function findMention(
  mentioned: readonly string[],
  customData: Fields,
  { timUid, identityList }: Reader,
): Pick<TrayMessageSummary, 'type' | 'atSubjectName'> {
  if (timUid && mentioned.includes(timUid)) return { type: 1, atSubjectName: '' }
  const groups = new Set(identityList.map((id) => IDENTITY_GROUP + id))
  const index = mentioned.findIndex((id) => groups.has(id))
  if (index >= 0) return { type: 3, atSubjectName: nameMentionedAt(index + 1, customData) }
  return { type: mentioned.includes(EVERYBODY) ? 2 : 0, atSubjectName: '' }
}

function nameMentionedAt(place: number, { atUserOrder }: Fields): string {
  const names: Fields[] = Array.isArray(atUserOrder) ? atUserOrder.filter(isPlainObject) : []
  return lineOf(names.find(({ atIndex }) => Number(atIndex) === place)?.nickname)
}
