import { MessageType } from './message-type'
import { UploadedElement } from './uploaded-element'

interface AudioSource {
  second?: number
  size?: number
  url?: string
  uuid?: string
}

export class AudioElement extends UploadedElement {
  readonly type = MessageType.Sound
  readonly content: AudioSource & { downloadFlag: 2; remoteAudioUrl: string }

  constructor({ second, size, url, uuid }: AudioSource) {
    super()
    this.content = { downloadFlag: 2, second, size, url, remoteAudioUrl: url ?? '', uuid }
  }

  /** @offered */
  updateAudioUrl(address: string) {
    this.content.remoteAudioUrl = address
  }

  override sendable() {
    return this.content.remoteAudioUrl !== ''
  }
}
