import { IPC_BASE_WINDOW } from '#common/ipc/window'
import { endShowing } from './showing'
import { subWindowStore } from './subWindowStore'

/** Keeps the store in step with the window. Gives back what ends it. */
export function followWindow(): () => void {
  const { init, unInit, setInitialParams, setIsVisible, setWindowState } = subWindowStore.getState()
  const removeListeners = [
    hostChannel.on(IPC_BASE_WINDOW.OnShown, (_event, params) => {
      setIsVisible(true)
      setWindowState({ isOpenedOrInFrontend: true, isClosed: false })
      setInitialParams(params ?? {})
    }),
    hostChannel.on(IPC_BASE_WINDOW.OnCloseOrHide, (_event, isClosed) => {
      setWindowState({ isOpenedOrInFrontend: false, isClosed: isClosed ?? false })
      setIsVisible(false)
      endShowing()
    }),
  ]
  // The host holds its notices back until now: sent any earlier, they would find no listener.
  hostChannel.send(IPC_BASE_WINDOW.ContainerReady)
  init()
  return () => {
    for (const remove of removeListeners) remove()
    unInit()
  }
}
