import { dataOf, read } from '../../channels/channel-api'
import type { ReactionEntry } from '../chat-list-message'
import type { MessageDialogRequest } from './message-dialog'

/** None where nobody answers. */
export async function requestReactions(message: MessageDialogRequest): Promise<ReactionEntry[]> {
  const { firstChannelId, secondChannelId, msgSeq } = message
  const reactions = await dataOf(
    read<Record<string, { emoList?: ReactionEntry[] }>>(
      'reaction/new/declareEmoticon/userSelectList',
      { firstChannelId, secondChannelId, msgSeq },
    ),
  )
  return reactions?.[msgSeq]?.emoList || []
}
