import { BaseWindow } from './base-window'

export class LoginWindow extends BaseWindow {
  constructor(parent: BaseWindow) {
    super('subwindow', {
      name: 'loginBox',
      width: 840,
      height: 520,
      parent: parent.window,
      modal: true,
      hideWindowWhenClose: true,
    })
  }
}
