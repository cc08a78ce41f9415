import { isEqual } from 'es-toolkit'
import { ask } from '../../components/ConfirmDialog/modal-confirm'
import { Service } from '../../signin/service-base'
import { type ImagePreview, imagePreviewSlice, type PreviewPicture } from '../image-preview'

/** Opens and closes the full-screen viewer, and keeps its pictures in step with their messages. */
export class ImagePreviewServices extends Service {
  getStore(): ImagePreview {
    return this.getState().imagePreviewStore
  }

  update(fields: Partial<ImagePreview>): void {
    this.dispatch(imagePreviewSlice.actions.update(fields))
  }

  showImagePreview(
    fields: Pick<ImagePreview, 'dataSource' | 'photoIndex' | 'customBannerRight'>,
  ): void {
    this.update({ ...fields, visible: true })
  }

  hideImagePreview(): void {
    this.update({ visible: false, dataSource: [] })
  }

  getImageAtDataSourceIndex = (key: string): number =>
    this.getStore().dataSource.findIndex((picture) => picture.key === key)

  checkImageIsShowing(key: string): boolean {
    const { dataSource, photoIndex } = this.getStore()
    return dataSource[photoIndex]?.key === key
  }

  /** Shows a picture as its message has it by now. */
  replacePicture(picture: PreviewPicture): void {
    const index = this.getImageAtDataSourceIndex(picture.key)
    const { dataSource } = this.getStore()
    if (!dataSource[index]?.src || isEqual(dataSource[index], picture)) return
    this.update({ dataSource: dataSource.with(index, picture) })
  }

  /** A revoked picture leaves the viewer; whoever looks at it is told. */
  async revokedIImage(key: string): Promise<void> {
    const index = this.getImageAtDataSourceIndex(key)
    const { dataSource, photoIndex, visible } = this.getStore()
    if (!dataSource[index]?.src) return
    if (visible && index === photoIndex) {
      this.update({ dataSource: dataSource.with(index, { key, src: '' }) })
      await ask({ title: '提示', content: '该图片已被撤回', noCancel: true, forceShow: true })
      if (this.checkImageIsShowing(key)) this.hideImagePreview()
      return
    }
    this.update({
      dataSource: dataSource.toSpliced(index, 1),
      photoIndex: index < photoIndex ? photoIndex - 1 : photoIndex,
    })
  }
}
