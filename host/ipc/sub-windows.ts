import { IPC_EVENT } from '#common/ipc/general'
import type { Main } from '../startup/application'
import { ImageCropperDialog } from '../windows/image-cropper'
import { answer } from './answer'

/** Calls that wait until the user has finished in another window. */
export function answerSubWindowCalls(main: Main) {
  answer(IPC_EVENT.OPEN_IMAGE_CROPPER, async (caller, input) => ({
    payload: await new ImageCropperDialog(caller).startCropper(input),
  }))
  answer(
    IPC_EVENT.OPEN_CREATE_CHANNEL_DIALOG,
    (_caller, { needBindPhone = false, nickname = '' } = {}) =>
      main.openCreateChannelDialog({ isNeedBindPhone: needBindPhone, nickname }),
  )
  answer(IPC_EVENT.SCREENSHOT, (caller, options) =>
    main.screenshots.doScreenshots(caller, options?.method ?? 1),
  )
  answer(IPC_EVENT.FOCUS_CREATE_CHANNEL_DIALOG, async () => {
    // Unlike a mere focus, this also brings back a minimised window.
    if (main.$channelCreateDialog?.isWindowOpen) await main.$channelCreateDialog.show()
  })
}
