import { MessageType } from './message-type'
import type { PickedFiles } from './picked-files'
import { UploadedElement } from './uploaded-element'
import { toWebAddress } from './web-address'

interface FileSource {
  fileUrl?: string
  url?: string
  uuid?: string
  fileName?: string
  fileSize?: number
  file?: PickedFiles
}

interface FileContent {
  downloadFlag: 2
  fileUrl: string
  uuid: string | undefined
  fileName: string | undefined
  fileSize: number | undefined
  file: File | Record<string, never>
}

export class FileElement extends UploadedElement {
  readonly type = MessageType.File
  readonly content: FileContent

  constructor({ fileUrl, url, uuid, fileName, fileSize, file }: FileSource) {
    super()
    const picked = file?.files[0]
    const isNamed = fileName && fileSize
    this.content = {
      downloadFlag: 2,
      fileUrl: fileUrl || url || '',
      uuid,
      fileName: isNamed ? fileName : picked?.name,
      fileSize: isNamed ? fileSize : picked?.size,
      file: picked ?? {},
    }
  }

  /** @offered */
  updateFileUrl(address: string) {
    if (address) this.content.fileUrl = toWebAddress(address)
  }

  override sendable() {
    const { fileUrl, fileName, fileSize } = this.content
    return Boolean(fileUrl && fileName && fileSize)
  }
}
