import { MESSAGE_BOX, type WindowSize } from '#common/ipc/window'
import { isMacOs } from '../config/system'
import { answer } from '../ipc/answer'
import { BaseWindow } from './base-window'

export const messageBoxSize = ({ width = 280, height = 55 }: WindowSize) => ({
  width,
  height: Math.min(height, 337),
})

/** The list of unread notices beside the tray icon, as high as its page asks for. */
export class MessageBox extends BaseWindow {
  constructor(onResize: () => void) {
    super('subwindow', {
      name: 'messageBox',
      ...messageBoxSize({}),
      frame: false,
      transparent: true,
      backgroundColor: '#00000000',
      hasShadow: false,
      ...(isMacOs() && { type: 'panel' }),
      hideWindowWhenClose: true,
      isUnmountOnHide: false,
    })
    // Only macOS has them.
    this.window.setWindowButtonVisibility?.(false)
    answer(MESSAGE_BOX.RESIZE, (_caller, size) => {
      const { width, height } = messageBoxSize(size)
      this.window.setSize(width, height)
      onResize()
    })
  }
}
