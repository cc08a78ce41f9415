import type { CropperInput, CropperOutput } from '#common/ipc/general'
import { BaseWindow } from './base-window'
import { whenDone } from './outcome'

/** Made for one picture: its close is a real one. */
export class ImageCropperDialog extends BaseWindow {
  constructor(parent: BaseWindow) {
    super('subwindow', {
      name: 'image-cropper',
      width: 608,
      height: 588,
      parent: parent.window,
      modal: true,
    })
  }

  /** An empty picture means that the user cancelled or closed the window. */
  async startCropper(input: CropperInput): Promise<CropperOutput> {
    await this.show({ ...input })
    const outcome = await whenDone(this, 'onOutput')
    if (!this.destoryed) this.close()
    return outcome?.payload ?? { imageData: '' }
  }
}
