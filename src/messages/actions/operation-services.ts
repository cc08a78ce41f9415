import { type Observable, ReplaySubject } from 'rxjs'
import type { ApiEnvelope } from '#common/webapi/types'
import { streamDot } from '../../analytics/dots'
import { change, read } from '../../channels/channel-api'
import { modalConfirm } from '../../components/ConfirmDialog/modal-confirm'
import { notify } from '../../components/ToastHost/notify'
import { getSingleInstance } from '../../services/service-look-up'
import { StreamServices } from '../../services/streams'
import { selectLoginUser } from '../../signin/my-user-info'
import { Service } from '../../signin/service-base'
import { readBizData } from '../custom-data'
import { messageListPort } from '../message-list-port'
import { refusalOf } from '../reactions/own-reaction'
import type { ReactionEmotion } from '../reactions/reaction-emotions'
import type { ReactionUser } from '../reactions/reaction-user'
import { setLastReactionEmotion } from '../reactions/recent-reactions'
import { describeTarget } from './action-dots'
import type { ActionTarget } from './action-target'

const REACTIONS = 'reaction/new/declareEmoticon'

/** The reaction stands already, or is gone already. */
const IS_SO_ALREADY = [13000, 13001]

const NO_ANSWER = '网络异常，请稍后再试'
const SERVICE_FAILED = '服务异常'

type Room = Pick<ActionTarget, 'firstChannelId' | 'secondChannelId'>

interface UserPage {
  records: ReactionUser[]
  total: number
  size: number
  current: number
}

/**
 * What is asked of the server about one message. Each answers whether it was done; if not, the user
 * has been told why, and the message stays as it was.
 */
export class OperationServices extends Service {
  readonly #stickers$ = new ReplaySubject<{ type: 'refresh' }>(1)

  async declareEmoticon(target: ActionTarget, emoji: ReactionEmotion): Promise<boolean> {
    const refusal = refusalOf(reactionsNow(target) ?? [], emoji.id)
    if (refusal) notify('info', refusal)
    return !refusal && this.#react(target, emoji, true)
  }

  /** The same for what the user has chosen, who finds it among his latest choices from now on. */
  async handleReactionEmotionSelect(
    target: ActionTarget,
    emoji: ReactionEmotion,
  ): Promise<boolean> {
    const isDone = await this.declareEmoticon(target, emoji)
    if (isDone) {
      setLastReactionEmotion(emoji)
      const { _zpindao_type: _, ...place } = describeTarget(target)
      streamDot.click('11010220200E', { ...place, _make_emo_id: String(emoji.id) })
    }
    return isDone
  }

  cancelDeclareEmoticon(target: ActionTarget, emoji: ReactionEmotion): Promise<boolean> {
    return this.#react(target, emoji, false)
  }

  /** One page of those who gave a reaction; nothing where it can't be had. */
  async getEmojiSelectedList(
    query: Record<string, number | string>,
    isFailureTold = true,
  ): Promise<UserPage | undefined> {
    const reply = await read<UserPage>(`${REACTIONS}/messageSelectList`, { ...query, size: 20 })
    if (isFailureTold) tellFailure(reply)
    return reply?.error === 0 ? (reply.data ?? undefined) : undefined
  }

  async revokeMessage(target: ActionTarget): Promise<boolean> {
    const { bizType } = readBizData(target.message)
    const fields = { ...namesOf(target), ...(bizType && { bizType }) }
    if (tellFailure(await change('chat/recall', fields, null))) return false
    notify('success', '撤回成功')
    const { timUid: recallOperatorId } = selectLoginUser(this.getState())
    messageListPort.showRevoked(target, JSON.stringify({ recall: { recallOperatorId } }))
    return true
  }

  async reportMessage(
    target: ActionTarget,
    why: { reason: string; reasonType: number },
  ): Promise<boolean> {
    const reply = await change('chat/tipOff', { ...namesOf(target), ...why }, null)
    if (!reply) return false
    const isDone = reply.error === 0
    notify('info', isDone ? '举报成功' : reply.msg || SERVICE_FAILED)
    return isDone
  }

  /** Nobody has to confirm it any more. */
  async cancelTodo({ firstChannelId, secondChannelId }: Room, todoId: number): Promise<boolean> {
    const texts = { success: '已结束', failure: '请求失败' }
    const reply = await change('todo/end', { firstChannelId, secondChannelId, todoId }, texts)
    if (reply?.error !== 0) getSingleInstance(StreamServices).getStream('TODO_REFUSED').next()
    return reply?.error === 0
  }

  /** Adds a sticker, or a picture, to the user's own stickers. */
  async colletEmoji(sticker: { faceId: string | number } | { url: string }): Promise<boolean> {
    const reply = await change('common/upload/uploadFace', sticker, null)
    if (reply?.error !== 0) {
      const content = reply?.msg || SERVICE_FAILED
      modalConfirm({ title: '提示', content, okText: '我知道了', noCancel: true })
      return false
    }
    this.#stickers$.next({ type: 'refresh' })
    notify('success', '添加表情成功')
    return true
  }

  /** Tells that the user's own stickers have changed, late listeners too. */
  getEmoijSubscribe(): Observable<{ type: 'refresh' }> {
    return this.#stickers$
  }

  async #react(target: ActionTarget, emoji: ReactionEmotion, isGiven: boolean): Promise<boolean> {
    const before = reactionsNow(target)
    const fields = { ...namesOf(target), declareEmoticonId: emoji.id }
    const reply = await change(`${REACTIONS}/opt/${isGiven ? 'add' : 'cancel'}`, fields, null)
    const isFailed = tellFailure(reply)
    const isOld = IS_SO_ALREADY.includes(Number(reply?.error))
    if (isFailed && !isOld) return false
    messageListPort.showReaction(target, {
      declareEmoticonId: emoji.id,
      declareEmoticonContent: emoji.name,
      isGiven,
      before,
      isOld,
    })
    return true
  }
}

const reactionsNow = ({ message }: ActionTarget) =>
  (messageListPort.findShown(message.ID) ?? message).emojiList

/** As requests name a message. */
export const namesOf = ({ firstChannelId, secondChannelId, message }: ActionTarget) => ({
  firstChannelId,
  secondChannelId,
  msgSeq: message.sequence,
})

/** Says why something was refused, in the server's words, or that nobody answered. */
function tellFailure(reply: ApiEnvelope | undefined): boolean {
  if (!reply) notify('error', NO_ANSWER)
  else if (reply.error !== 0) notify('info', reply.msg || SERVICE_FAILED)
  return reply?.error !== 0
}
