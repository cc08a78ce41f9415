import type { BrowserWindow } from 'electron'
import type { CreatedChannel } from '#common/ipc/general'
import { BaseWindow } from './base-window'
import { whenDone } from './outcome'

export interface CreateChannelParams {
  isNeedBindPhone: boolean
  nickname: string
}

const PHONE_BINDING_SIZE = { width: 576, height: 334 }

export class CreateChannelDialog extends BaseWindow {
  constructor(params: CreateChannelParams) {
    super('subwindow', {
      name: 'createChannel',
      ...(params.isNeedBindPhone ? { width: 600, height: 466 } : PHONE_BINDING_SIZE),
      skipTaskbar: false,
      openAnimation: true,
      hideWindowWhenClose: true,
      initialParams: { ...params },
    })
    // Only macOS has them.
    this.window.setWindowButtonVisibility?.(false)
  }

  /** Null when the user closes the window without having created a channel. */
  async showDialog(
    params: CreateChannelParams,
    mainWindow: BrowserWindow | undefined,
  ): Promise<CreatedChannel | null> {
    if (params.isNeedBindPhone) {
      this.window.setSize(PHONE_BINDING_SIZE.width, PHONE_BINDING_SIZE.height)
      this.window.center()
    }
    // Without a parent it would stand behind a main window that is kept on top.
    const follow = () => {
      if (this.window.isDestroyed()) return
      this.window.setAlwaysOnTop(mainWindow?.isAlwaysOnTop() ?? false, 'pop-up-menu', 2)
    }
    follow()
    mainWindow?.on('always-on-top-changed', follow)
    await this.show({ ...params })
    this.focus()
    const outcome = await whenDone(this, 'channelCreateSuccess')
    mainWindow?.off('always-on-top-changed', follow)
    return outcome?.payload ?? null
  }
}
