/*
 * Lets a page control the window it lives in: the handlers take the window from the caller, so no
 * page names another one. Requests are registered with answer, while the two readiness reports go
 * through receive to the sender's own methods.
 */
import { IPC_EVENT } from '#common/ipc/general'
import { IPC_BASE_WINDOW, IPC_WINDOW_EVENT } from '#common/ipc/window'
import { showDeveloperTools } from '../windows/developer-tools'
import { resizeWindow } from '../windows/resize'
import { answer, receive } from './answer'

/** What a page asks and reports of its own window. */
export function answerWindowControls() {
  answer(IPC_EVENT.GET_WINDOW_INFO, ({ info }) => info)
  answer(IPC_EVENT.MINIMUM_WINDOW, ({ window }) => window.minimize())
  answer(IPC_EVENT.MAXMUM_WINDOW, ({ window }) =>
    window.isMaximized() ? window.unmaximize() : window.maximize(),
  )
  answer(IPC_EVENT.UNMAXMUM_WINDOW, ({ window }) => window.unmaximize())
  answer(IPC_EVENT.CLOSE_WINDOW, ({ window }) => {
    // A closed page could not take the answer any more.
    setImmediate(() => {
      // The window may have gone between the answer and this later turn of the event loop, and
      // closing a destroyed window throws.
      if (!window.isDestroyed()) window.close()
    })
  })
  answer(IPC_WINDOW_EVENT.RESIZE_WINDOW, resizeWindow)
  answer(IPC_EVENT.OPEN_DEVTOOLS, showDeveloperTools)
  receive(IPC_WINDOW_EVENT.RENDER_READY, (sender) => sender.onRenderReady())
  receive(IPC_BASE_WINDOW.ContainerReady, (sender) => sender.onContainerReady())
}
