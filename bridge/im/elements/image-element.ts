import type { ImageInfo as NativeImageInfo } from '#common/ipc/im'
import { ImageInfo, type ImageSource } from './image-info'
import { MessageType } from './message-type'
import type { PickedFiles } from './picked-files'
import { setImageInfoFromOrigin } from './picture-sizes'
import { placeholderPicture } from './placeholder-picture'
import { UploadedElement } from './uploaded-element'

const ImageType = { JPG: 1, JPEG: 1, GIF: 2, PNG: 3, BMP: 4, UNKNOWN: 255 }

type Sizes = [full: ImageInfo, small: ImageInfo, medium: ImageInfo]

interface ImageContent {
  imageFormat: number
  imageInfoArray: Sizes
  file: PickedFiles | undefined
}

interface Source {
  imageFormat?: number
  imageInfoArray?: ImageSource[]
  file?: PickedFiles
}

export class ImageElement extends UploadedElement {
  readonly type = MessageType.Image
  readonly content: ImageContent

  constructor({ imageFormat = ImageType.UNKNOWN, imageInfoArray = [], file }: Source) {
    super()
    const picked = file?.files[0]
    const substitute = picked ? URL.createObjectURL(picked) : placeholderPicture()
    const sizes = [0, 1, 2].map(
      (position) => new ImageInfo(position, imageInfoArray[position] ?? {}, substitute),
    ) as Sizes
    const [{ imageUrl: originUrl, width: originWidth, height: originHeight }, , medium] = sizes
    if (originWidth && originHeight) {
      const origin = { originUrl, originWidth, originHeight, min: 720 }
      Object.assign(medium, setImageInfoFromOrigin(origin))
    }
    this.content = { imageFormat, imageInfoArray: sizes, file }
  }

  /** By position: the full size, then the reduced ones. */
  updateImageInfoArray(sources: ImageSource[]) {
    for (const [position, info] of this.content.imageInfoArray.entries()) {
      info.update(sources[position] ?? {})
    }
  }

  /** @offered */
  replaceImageInfo(info: ImageInfo, position: number) {
    if (this.content.imageInfoArray[position]) this.content.imageInfoArray[position] = info
  }

  updateImageFormat(name = '') {
    const format = ImageType[name.toUpperCase() as keyof typeof ImageType]
    this.content.imageFormat = format ?? ImageType.UNKNOWN
  }

  getCppElement(): NativeImageInfo {
    const sizes = this.content.imageInfoArray
    const imageInfoArray = sizes.map((info) => info.getCppElement())
    return { ...sizes[0].getCppElement(), path: '', imageInfoArray }
  }

  override sendable() {
    const [full] = this.content.imageInfoArray
    return full.imageUrl !== '' && Number(full.size) !== 0
  }
}
