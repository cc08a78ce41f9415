import { MSG_AT_ALL, MSG_AT_IDENTITY_GROUP } from '../engines/im-records'
import type { ChatMessage, Unread } from './protocol'

export const nothingUnread = (): Unread => ({ count: 0, ownCount: 0, mentions: [] })

/** Both ends count by this rule: the platform what waits for a reader, the engine what comes in. */
export function addUnread(
  unread: Unread,
  { sequence, atUserList }: Pick<ChatMessage, 'sequence' | 'atUserList'>,
  sender: string,
  reader: string,
): void {
  if (sender === reader) {
    unread.ownCount += 1
    return
  }
  unread.count += 1
  if (atUserList.some((id) => mayMention(reader, id))) {
    unread.mentions.push({ sequence, atUserList })
  }
}

const mayMention = (reader: string, id: string) =>
  id === reader || id === MSG_AT_ALL || id.startsWith(MSG_AT_IDENTITY_GROUP)
