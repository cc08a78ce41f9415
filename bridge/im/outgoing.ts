import type { IMSendMessageParams } from '#common/ipc/im'
import { ImageElement } from './elements/image-element'
import { MessageType, MessageType2ZIVM } from './elements/message-type'
import { VideoElement } from './elements/video-element'
import type { MessageJsSdk } from './records/message-js-sdk'

/** Adds to a message's custom data from which client it comes. */
export function handelMessageCtDot(cloudCustomData: string, did = ''): string {
  const { config, version } = hostChannel.environment
  const dot = { ct: config.CLIENT_ID, did, ver: version }
  return JSON.stringify({ ...JSON.parse(cloudCustomData || '{}'), dot })
}

/** The message as plain data: elements may hold files, which don't travel to the host. */
export function toSendRequest(message: MessageJsSdk): IMSendMessageParams {
  const { to: topicId, cloudCustomData } = message
  return { ...toContent(message), topicId, cloudCustomData }
}

function toContent({ type, payload = {}, elements: [first] }: MessageJsSdk) {
  const { text = '', atUserList = [], index = 0, data = '' } = payload
  const { description: desc = '', extension = '' } = payload
  if (first instanceof ImageElement) {
    const imageInfo = first.getCppElement()
    return { type: MessageType2ZIVM[MessageType.Image], payload: { imageInfo } }
  }
  if (first instanceof VideoElement) {
    const videoInfo = first.getCppElement()
    return { type: MessageType2ZIVM[MessageType.Video], payload: { videoInfo } }
  }
  switch (type) {
    case MessageType.Text:
      return { type: MessageType2ZIVM[type], payload: { text, atUserList } }
    case MessageType.Face:
      return { type: MessageType2ZIVM[type], payload: { index, data } }
    case MessageType.Custom: {
      const record = JSON.parse(data)
      // Some hand over the engine's own record, others what readers of the message find in it.
      const isForEngine = typeof record.data === 'string'
      const customInfo = isForEngine ? record : { msgType: '', data, desc, extension }
      return { type: MessageType2ZIVM[type], payload: { customInfo } }
    }
    default:
      throw new Error(`无法发送此类消息：${type}`)
  }
}
