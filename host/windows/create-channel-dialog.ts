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
    isAlwaysOnTop: boolean,
  ): Promise<CreatedChannel | null> {
    if (params.isNeedBindPhone) {
      this.window.setSize(PHONE_BINDING_SIZE.width, PHONE_BINDING_SIZE.height)
      this.window.center()
    }
    // Without a parent it would open behind a main window that is kept on top.
    this.window.setAlwaysOnTop(isAlwaysOnTop, 'pop-up-menu', 2)
    await this.show({ ...params })
    this.focus()
    const outcome = await whenDone(this, 'channelCreateSuccess')
    return outcome?.payload ?? null
  }
}
