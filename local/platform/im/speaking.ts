import { ZVIMElemType } from '#common/engines/im-records'
import type { Draft } from '#common/im/protocol'
import { Refusal } from '../envelope'
import { isSensitive } from '../features/text-screening'
import { rightsIn } from '../rights'
import type { FirstChannel, State, SubChannel } from '../state'
import type { Chat } from './chat'
import { slowModeFor } from './slow-mode'

/** Refuses who may not write here now, with the codes that clients know. */
export function mustSpeak(state: State, chat: Chat, uid: number, subChannel: SubChannel): void {
  const { isMember, maySpeak } = rightsIn(state, uid, subChannel)
  if (!isMember) throw new Refusal(10100, '你还不是频道成员')
  if (state.mutes[uid]) throw new Refusal(10106, '你已被全局禁言')
  if (!state.credentials[uid]?.phone) throw new Refusal(10108, '绑定手机号才可以发言')
  if (!maySpeak) throw new Refusal(10103, '你没有权限在该子频道内发言')
  const limit = slowModeFor(state, chat, subChannel, uid)?.slowSpeedLimitTime ?? 0
  if (limit > Date.now() / 1000) throw new Refusal(10104, '发言过快，请稍后再试')
}

/** Refuses a message with words that nobody may write, here or anywhere. */
export function mustBeClean(
  { elements }: Pick<Draft, 'elements'>,
  { keywords = [] }: Pick<FirstChannel, 'keywords'> = {},
): void {
  for (const element of elements) {
    if (element.elemType !== ZVIMElemType.ZVIM_ELEM_TYPE_TEXT) continue
    const { text } = element
    if (isSensitive(text) || keywords.some((word) => text.includes(word))) {
      throw new Refusal(80001, '消息中包含敏感内容')
    }
  }
}
