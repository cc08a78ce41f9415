import { http } from '../../webapi/http'
import type { ReactionEntry } from '../chat-list-message'
import type { MessageDialogRequest } from './message-dialog'

const REACTIONS = '/japi/channel/pc/reaction/new/declareEmoticon/userSelectList'

/** None where nobody answers. */
export async function requestReactions(message: MessageDialogRequest): Promise<ReactionEntry[]> {
  const { firstChannelId, secondChannelId, msgSeq } = message
  const params = { firstChannelId, secondChannelId, msgSeq }
  const reply = await http
    .get<Record<string, { emoList?: ReactionEntry[] }>>(REACTIONS, { params })
    .catch(() => undefined)
  return (reply?.error === 0 && reply.data?.[msgSeq]?.emoList) || []
}
