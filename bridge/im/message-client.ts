import { EventEmitter } from '../event-emitter'
import type { FaceContent } from './elements/face-element'
import type {
  CreateMessageModule,
  ImagePayload,
  NewCustomMessage,
  NewMessage,
  TextPayload,
  VideoPayload,
} from './records/create-message-module'

/** An IM client that makes the messages of its signed-in user. */
export abstract class MessageClient<Events extends object> extends EventEmitter<Events> {
  protected abstract readonly factory: CreateMessageModule

  createTextMessage(request: NewMessage<TextPayload>) {
    return this.factory.createTextMessage(request)
  }

  /** Mentions travel in the payload. */
  createTextAtMessage(request: NewMessage<TextPayload>) {
    return this.factory.createTextMessage(request)
  }

  createImageMessage(request: NewMessage<ImagePayload>) {
    return this.factory.createImageMessage(request)
  }

  createVideoMessage(request: NewMessage<VideoPayload>) {
    return this.factory.createVideoMessage(request)
  }

  createFaceMessage(request: NewMessage<FaceContent>) {
    return this.factory.createFaceMessage(request)
  }

  createCustomMessage(request: NewCustomMessage) {
    return this.factory.createCustomMessage(request)
  }
}
