import { isPlainObject } from 'es-toolkit'
import type { ChatListMessage, ReactionEntry } from '../../messages/chat-list-message'
import { readCustomData } from '../../messages/custom-data'
import { type OwnReaction, withOwnReaction } from '../../messages/reactions/own-reaction'
import { parseJson } from '../../text/json'

/**
 * How an update changes a message: "" replaces its fields, the others change what their name says.
 */
export type UpdateKind =
  '' | 'emoji' | 'ownReaction' | 'lottery' | 'driveBlack' | 'card' | 'foldEnable' | 'revoke'

/** Found by its id, by the server's id or by its sequence. */
export interface MessageUpdate extends Partial<Omit<ChatListMessage, 'payload'>> {
  payload?: object | undefined
  card?: { data: Record<string, unknown>[] }
  msgMergeType?: (number | string)[] | undefined
  foldEnable?: boolean
  ownReaction?: OwnReaction
}

export interface Change {
  kind: UpdateKind
  update: MessageUpdate
}

export function isTarget(
  { ID, successID, sequence }: ChatListMessage,
  { update }: Change,
  ownIds: Readonly<Record<string, string>>,
): boolean {
  const id = update.ID && (ownIds[update.ID] ?? update.ID)
  return (
    (Boolean(id) && (ID === id || successID === id)) ||
    (sequence > 0 && sequence === Number(update.sequence))
  )
}

/** The message after the change; its header is another matter. */
export function applyChange(message: ChatListMessage, { kind, update }: Change): ChatListMessage {
  const own = { ID: message.ID, sequence: message.sequence || (update.sequence ?? 0) }
  const fields = update as Partial<ChatListMessage>
  switch (kind) {
    case '':
      return {
        ...message,
        ...fields,
        ...own,
        isRevoked: message.isRevoked || update.isRevoked === true,
      }
    case 'revoke':
      return {
        ...message,
        isRevoked: true,
        cloudCustomData: update.cloudCustomData ?? '',
      }
    case 'emoji':
      return {
        ...message,
        cloudCustomData:
          message.cloudCustomData &&
          mergeCustomData(
            message,
            readCustomData({ cloudCustomData: update.cloudCustomData ?? '' }),
          ),
        emojiList: mergeReactions(message.emojiList, update.emojiList),
      }
    case 'ownReaction':
      return update.ownReaction
        ? { ...message, emojiList: withOwnReaction(message.emojiList, update.ownReaction) }
        : message
    case 'lottery':
    case 'driveBlack':
      return withCardState(message, { ...update.payload })
    case 'card': {
      const { card, msgMergeType } = update
      return { ...message, cloudCustomData: mergeCustomData(message, { card, msgMergeType }) }
    }
    case 'foldEnable':
      if (!update.foldEnable || message.localNextNewMerge) return message
      return {
        ...message,
        hasUserInfo: true,
        firstMergeTime: message.time,
        localNextNewMerge: true,
      }
  }
}

const mergeCustomData = (message: ChatListMessage, changes: object) =>
  JSON.stringify({ ...readCustomData(message), ...changes })

/** Whether the user has chosen a reaction himself is told only by the older entry. */
export function mergeReactions(
  known: ReactionEntry[] = [],
  current: ReactionEntry[] = [],
): ReactionEntry[] {
  const idOf = ({ declareEmoticonId }: ReactionEntry) => Number(declareEmoticonId)
  return current.map((entry) => ({
    ...known.find((older) => idOf(older) === idOf(entry)),
    ...entry,
  }))
}

/** Writes what the server says of a card's state into the card. */
export function withCardState(message: ChatListMessage, state: object): ChatListMessage {
  const content = parseJson(message.payload?.data)
  if (!isPlainObject(content)) return message
  const data = JSON.stringify({ ...content, data: { ...content.data, ...state } })
  return { ...message, payload: { ...message.payload, data } }
}
