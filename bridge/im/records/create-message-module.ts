import { customAlphabet } from 'nanoid'
import { type CustomContent, CustomElement } from '../elements/custom-element'
import { type FaceContent, FaceElement } from '../elements/face-element'
import { ImageElement } from '../elements/image-element'
import type { MessageElement } from '../elements/message-element'
import type { PickedFiles } from '../elements/picked-files'
import { placeholderPicture } from '../elements/placeholder-picture'
import { TextElement } from '../elements/text-element'
import { VideoElement } from '../elements/video-element'
import { MessageJsSdk } from './message-js-sdk'
import type { MessageRequest } from './message-request'

/** What a page asks for, with the payload of the message's kind. */
export type NewMessage<Payload> = Omit<
  MessageRequest,
  'payload' | 'currentUser' | 'senderTinyID'
> & { payload: Payload }

export type TextPayload = string | { text: string; atUserList?: string[] }
export type ImagePayload = { file: File | PickedFiles }
export type VideoPayload = { file: File }
export type NewCustomMessage = NewMessage<Partial<CustomContent>> & { msgType?: string }

/** Bytes of the placeholder picture. */
const PLACEHOLDER_SIZE = 1668

const DIGITS_AND_LETTERS = '0123456789abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ'
const randomText = customAlphabet(DIGITS_AND_LETTERS, 32)

/** Makes the messages of the signed-in user. */
export class CreateMessageModule {
  constructor(readonly userHashID: string) {}

  createTextMessage(request: NewMessage<TextPayload>) {
    const { payload } = request
    const text = typeof payload === 'string' ? payload : payload.text
    return this.#create(request, new TextElement({ text }))
  }

  createImageMessage(request: NewMessage<ImagePayload>) {
    const { file } = request.payload
    const picked = file instanceof File ? { files: [file] } : file
    return this.#create(request, new ImageElement({ file: picked }))
  }

  /** The page plays the picked file itself until the upload has given the video an address. */
  createVideoMessage(request: NewMessage<VideoPayload>) {
    const { file } = request.payload
    const placeholder = placeholderPicture()
    const element = new VideoElement({
      videoUrl: URL.createObjectURL(file),
      videoSize: file.size,
      videoUUID: `${this.userHashID}-${randomText()}`,
      snapshotUrl: placeholder,
      thumbUrl: placeholder,
      thumbSize: PLACEHOLDER_SIZE,
      file,
    })
    return this.#create(request, element)
  }

  createCustomMessage(request: NewCustomMessage) {
    const { payload, msgType } = request
    return this.#create(request, new CustomElement({ ...payload, msgType }))
  }

  createFaceMessage(request: NewMessage<FaceContent>) {
    return this.#create(request, new FaceElement(request.payload))
  }

  #create(request: NewMessage<MessageRequest['payload']>, element: MessageElement) {
    const user = { currentUser: this.userHashID, senderTinyID: this.userHashID }
    const message = new MessageJsSdk({ ...request, ...user })
    message.setElement(element)
    return message
  }
}
