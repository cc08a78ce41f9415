import { NO_MERGE_MSG_TYPE } from '../../im/element-numbers'
import { type ChatListMessage, hasRow } from '../../messages/chat-list-message'
import { isImageOrVideo, readCustomData } from '../../messages/custom-data'
import { getSystemHint } from '../../messages/system-hint'
import { MERGE_TIME } from '../message-list'

/** Whether a message has a header, and when the messages under that header began. */
export type HeaderDecision = Required<Pick<ChatListMessage, 'hasUserInfo' | 'firstMergeTime'>>

export interface HeaderRules {
  /** Hash uids of the sub-channel's robots. */
  robots: readonly string[]
  /** Seconds within which a robot's messages stand under one header. */
  robotMergeTime: number
  /** Earlier decisions by message id. They hold when a message comes back with a page. */
  memo: ReadonlyMap<string, HeaderDecision>
}

const MEMO_SIZE = 1000

interface HeaderOptions {
  /** What stands above the messages. */
  above?: readonly ChatListMessage[]
  /** Decides anew where an earlier decision is known. */
  isForced?: boolean
}

/** Decides the headers of messages that stand below each other, and notes the decisions. */
export function withHeaders(
  rules: HeaderRules,
  messages: readonly ChatListMessage[],
  { above = [], isForced = false }: HeaderOptions = {},
): { messages: ChatListMessage[]; rules: HeaderRules } {
  const memo = new Map(rules.memo)
  let [previous, earlier] = [above.at(-1), above.at(-2)]
  const decided = messages.map((message) => {
    const noted = isForced ? undefined : memo.get(message.ID)
    const known = noted && holds(noted, message, previous) ? noted : undefined
    const isRobot = rules.robots.includes(message.from)
    const decision = isRobot
      ? decideForRobot(message, previous, rules.robotMergeTime)
      : (known ?? decide(message, previous, earlier))
    if (!isRobot) note(memo, message.ID, decision)
    const result = { ...message, ...decision }
    earlier = previous
    previous = result
    return result
  })
  return { messages: decided, rules: { ...rules, memo } }
}

/** Keeps a header that was decided elsewhere. */
export function withNote(rules: HeaderRules, { ID, time }: ChatListMessage): HeaderRules {
  const memo = new Map(rules.memo)
  note(memo, ID, { hasUserInfo: true, firstMergeTime: time })
  return { ...rules, memo }
}

function note(memo: Map<string, HeaderDecision>, id: string, decision: HeaderDecision) {
  const { hasUserInfo, firstMergeTime } = decision
  memo.delete(id)
  memo.set(id, { hasUserInfo, firstMergeTime })
  const [oldest] = memo.keys()
  if (memo.size > MEMO_SIZE && oldest !== undefined) memo.delete(oldest)
}

const newHeader = ({ time }: ChatListMessage) => ({ hasUserInfo: true, firstMergeTime: time })
const noHeader = ({ time }: ChatListMessage) => ({ hasUserInfo: false, firstMergeTime: time })

function decideForRobot(
  message: ChatListMessage,
  previous: ChatListMessage | undefined,
  mergeTime: number,
): HeaderDecision {
  const joins =
    previous?.from === message.from &&
    hasRow(previous) &&
    !previous.isRevoked &&
    message.time < previous.time + mergeTime
  return message.isRevoked || joins ? noHeader(message) : newHeader(message)
}

const isLine = (message: ChatListMessage) =>
  message.isRevoked || getSystemHint(message) !== undefined

/** Without a row it has no header either, and what follows would seem to be of who spoke before. */
const endsHeader = (message: ChatListMessage) => isLine(message) || !hasRow(message)

/** A message without a header is read as part of the one above it, which may be taken back by now. */
const holds = (
  { hasUserInfo }: HeaderDecision,
  message: ChatListMessage,
  previous: ChatListMessage | undefined,
) =>
  !isLine(message) &&
  (hasUserInfo || !previous || (previous.from === message.from && !endsHeader(previous)))

function decide(
  message: ChatListMessage,
  previous: ChatListMessage | undefined,
  earlier: ChatListMessage | undefined,
): HeaderDecision {
  if (isLine(message)) return noHeader(message)
  if (previous?.from !== message.from || previous.localNextNewMerge || endsHeader(previous)) {
    return newHeader(message)
  }
  const groupStart = previous.hasUserInfo
    ? previous.time
    : (previous.firstMergeTime ?? previous.time)
  const joins = groupStart + MERGE_TIME > message.time && isSameKind(message, previous, earlier)
  return joins ? { hasUserInfo: false, firstMergeTime: groupStart } : newHeader(message)
}

const mergeTypesOf = (message: ChatListMessage) => {
  const { msgMergeType } = readCustomData(message)
  return Array.isArray(msgMergeType) ? msgMergeType : []
}

function isSameKind(
  message: ChatListMessage,
  previous: ChatListMessage,
  earlier: ChatListMessage | undefined,
): boolean {
  const [types, previousTypes] = [mergeTypesOf(message), mergeTypesOf(previous)]
  if (types.length === 0 || previousTypes.length === 0) return true
  const kind = String(types)
  if (types.length > 1 || kind !== String(previousTypes) || kind === NO_MERGE_MSG_TYPE) return false
  return !isFourthPicture(message, previous, earlier)
}

/** Pictures and videos stand under a header by threes. */
function isFourthPicture(
  message: ChatListMessage,
  previous: ChatListMessage,
  earlier: ChatListMessage | undefined,
): boolean {
  return (
    earlier !== undefined &&
    !earlier.hasUserInfo &&
    !previous.hasUserInfo &&
    [message, previous, earlier].every(isImageOrVideo) &&
    String(mergeTypesOf(earlier)) === String(mergeTypesOf(message)) &&
    getSystemHint(earlier) === undefined
  )
}
