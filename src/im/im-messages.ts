import { notify } from '../components/ToastHost/notify'
import { defaultLogger } from '../log/page-log'
import { selectLoginUser } from '../signin/my-user-info'
import { Service } from '../signin/service-base'
import { MSG_TYPE } from './element-numbers'
import { getConversationID, getGroupID } from './ids'
import type { NewMessageOptions } from './im-client'
import { IM } from './im-constants'
import type { IMManager } from './im-manager'
import type { ImMessage, SendResult } from './im-records'

export interface NewMessage {
  type: MSG_TYPE
  payload: unknown
  fId: number | string
  sId: number | string
  onProgress?: (done: number) => void
  /** Travels with the message as JSON text. */
  customData?: object
}

const creators = {
  [MSG_TYPE.TIMTextElem]: 'createTextMessage',
  [MSG_TYPE.CustomTextAtElem]: 'createTextAtMessage',
  [MSG_TYPE.TIMImageElem]: 'createImageMessage',
  [MSG_TYPE.TIMVideoFileElem]: 'createVideoMessage',
  [MSG_TYPE.TIMFaceElem]: 'createFaceMessage',
  [MSG_TYPE.TIMCustomElem]: 'createCustomMessage',
} as const

const isWritten = (type: MSG_TYPE): type is keyof typeof creators & MSG_TYPE => type in creators

const TOO_LONG = 80002
const TOO_SOON = 10104

/** What the user writes, and takes back, by the way of the channel that the message is in. */
export class ImMessages extends Service {
  constructor(private readonly tim: IMManager) {
    super()
  }

  /** An empty record for kinds that users don't write. */
  create({ type, payload, fId, sId, onProgress, customData = {} }: NewMessage): ImMessage {
    if (!isWritten(type)) return {} as ImMessage
    const { nickname: nick, avatar } = selectLoginUser(this.getState())
    const options: NewMessageOptions = {
      nick,
      avatar,
      to: getConversationID(fId, sId, false),
      conversationType: IM.TYPES.CONV_GROUP,
      payload: payload as never,
      onProgress,
      cloudCustomData: JSON.stringify(customData),
    }
    const message = this.tim.getIM(getGroupID(fId)).im[creators[type]](options)
    message.onProgress = onProgress
    return message
  }

  /** Never fails: the answer says so. */
  async send(message: ImMessage): Promise<SendResult> {
    try {
      const result = await this.#send(message)
      if (result.code === TOO_LONG) notify('info', '消息上传出小差了，请重试或删减文字')
      return result
    } catch (error) {
      defaultLogger.error('A message was not sent', error)
      return toFailure(error)
    }
  }

  async resend(message: ImMessage): Promise<ImMessage | undefined> {
    const result = await this.#send(message).catch(toFailure)
    if (typeof result.message !== 'string') {
      notify('info', '重发消息成功')
      return result.message
    }
    const reason = result.code === TOO_SOON ? '发言受限, 请稍后重试' : result.message
    notify('info', reason || '重发消息失败')
    return undefined
  }

  async revoke(message: ImMessage): Promise<ImMessage | undefined> {
    try {
      const { code, data } = await this.tim.getIM(message.to).im.revokeMessage(message)
      if (code !== 0) throw data
      notify('info', '撤回成功')
      return (data as { message?: ImMessage }).message ?? message
    } catch (error) {
      defaultLogger.error('A message was not revoked', error)
      notify('info', '该条消息已超过1分钟，无法撤回!')
      return undefined
    }
  }

  async #send(message: ImMessage): Promise<SendResult> {
    const { code, data } = await this.tim.getIM(message.to).im.sendMessage(message)
    if (code !== 0) return { code: code === TOO_LONG ? code : -1, message: '' }
    const result: SendResult =
      'code' in data.message ? data.message : { code: 0, message: data.message }
    if (typeof result.message === 'string') return result
    const { nickname, avatar } = selectLoginUser(this.getState())
    result.message.nick ||= nickname
    result.message.avatar ||= avatar
    return result
  }
}

function toFailure(error: unknown): SendResult {
  const { code, message } = (error ?? {}) as { code?: unknown; message?: unknown }
  return { code: Number(code) || -1, message: String(message ?? '') }
}
