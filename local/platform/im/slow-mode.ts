import { rightsIn } from '../rights'
import type { State, SubChannel } from '../state'
import type { Chat } from './chat'

/** What clients read of a sub-channel's slow mode, in seconds; nothing for its managers, who don't wait. */
export function slowModeFor(state: State, chat: Chat, subChannel: SubChannel, uid: number) {
  const { id, slowSpeedMode } = subChannel
  if (!slowSpeedMode || rightsIn(state, uid, subChannel).manages) return undefined
  const last = chat.messagesOf(id).findLast((message) => message.uid === uid)
  return {
    /** Unix time from which the member may write again. */
    slowSpeedLimitTime: last ? Math.floor(last.time / 1000) + slowSpeedMode : 0,
    slowSpeedMode,
    slowSpeedModePlaceHolder: `慢速模式，每${slowSpeedMode}秒可发言一次`,
  }
}
