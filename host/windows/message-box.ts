import type { TrayListEntry } from '#common/channels/tray'
import { MESSAGE_BOX, type WindowSize } from '#common/channels/window'
import { answer } from '../channels/answer'
import { isMacOs } from '../config/system'
import { broadcast } from '../window-bus/window-broadcast'
import { BaseWindow } from './base-window'

const LEAST_HEIGHT = 55
const LARGEST_HEIGHT = 337

export function messageBoxSize({ width = 280, height = LEAST_HEIGHT }: WindowSize = {}) {
  return { width, height: Math.min(height, LARGEST_HEIGHT) }
}

/** The list of unread notices beside the tray icon; its page sets its height. */
export class MessageBox extends BaseWindow {
  constructor(onResize: () => void) {
    super('subwindow', {
      name: 'messageBox',
      ...messageBoxSize(),
      frame: false,
      transparent: true,
      backgroundColor: '#00000000',
      hasShadow: false,
      ...(isMacOs() && { type: 'panel' }),
      hideWindowWhenClose: true,
      isUnmountOnHide: false,
    })
    if (isMacOs()) this.window.setWindowButtonVisibility(false)
    answer(MESSAGE_BOX.RESIZE, (_caller, size) => {
      const { width, height } = messageBoxSize(size)
      this.window.setSize(width, height)
      onResize()
    })
  }

  sendMessageListToRender(list: TrayListEntry[]) {
    broadcast.sendMessage(this.webContents, 'onMessageUpdate', list)
  }
}
