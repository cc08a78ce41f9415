import { isPlainObject, mapValues, pick } from 'es-toolkit'
import { EnumBizType } from '#common/biz-types'
import { forgetNulls } from '#common/forget-nulls'
import { parseJson } from '../text/json'
import { numberOf, readable } from '../values/foreign'
import { getFidByTopicId, getSidByTopicId } from './ids'
import { IM } from './im-constants'
import type { SystemNotice } from './im-observables'
import type { ImMessage } from './im-records'

interface Notice {
  bizType: number
  data: SystemNotice
}

interface Received {
  notices: Notice[]
  /** By sub-channel, in the order of their first messages. */
  messages: Map<number, ImMessage[]>
  /** What the IM service itself says of a sub-channel. */
  systemMessages: ImMessage[]
}

const USER_NOTICES = 'C2CSYSTEM_1017'
/** A system notice whose text is the platform's own. */
const CUSTOM = 255
/** Messages of a chat that are notices as well. */
const CHAT_NOTICES: readonly number[] = [EnumBizType.TodoReminder, EnumBizType.TopMessage]

/**
 * Sorts what a client has received by whom it is for. What is for nobody is dropped. Only the
 * conversation tells a notice from a message: the kind of an element is up to whoever writes it.
 */
export function sortReceived(records: readonly ImMessage[]): Received {
  const received: Received = { notices: [], messages: new Map(), systemMessages: [] }
  for (const record of records) {
    const { conversationType, conversationID, payload = {}, to = '' } = record
    const sid = getSidByTopicId(to)
    if (conversationID === USER_NOTICES) {
      received.notices.push(...readNotice(payload.text))
    } else if (conversationType === IM.TYPES.CONV_SYSTEM) {
      if (payload.operationType === CUSTOM) {
        received.notices.push(...readNotice(payload.userDefinedField, record))
      } else {
        received.systemMessages.push(record)
      }
    } else if (conversationType === IM.TYPES.CONV_GROUP && sid > 0) {
      const batch = received.messages.get(sid)
      if (batch) batch.push(record)
      else received.messages.set(sid, [record])
      // Any member can write one, so that it tells of no other room than its own.
      const place = { firstChannelId: getFidByTopicId(to), secondChannelId: sid }
      const notices = readNotice(readable(payload.data))
        .filter(({ bizType }) => CHAT_NOTICES.includes(bizType))
        .map((notice) => ({ ...notice, data: { ...notice.data, ...place } }))
      received.notices.push(...notices)
    }
  }
  return received
}

/** One notice, or none where the text isn't one. */
function readNotice(text: string | undefined, originMessage?: ImMessage): Notice[] {
  const notice = parseJson(text)
  if (!isPlainObject(notice) || !notice.bizType) return []
  const content = typeof notice.data === 'string' ? parseJson(notice.data) : notice.data
  const data = isPlainObject(content) ? content : {}
  forgetNulls(data)
  const place = mapValues(pick(data, ['firstChannelId', 'secondChannelId']), numberOf)
  const origin = originMessage && { originMessage: toPlain(originMessage) }
  return [{ bizType: numberOf(notice.bizType), data: { ...data, ...place, ...origin } }]
}

/** Records of the clients are instances of classes, which the page's store can't hold. */
export const toPlain = <Value>(value: Value): Value => JSON.parse(JSON.stringify(value))
