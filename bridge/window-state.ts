import { MAIN_WINDOW_EVENT } from '#common/channels/window'
import { storeActions } from '#common/store-actions'
import { URL_SOURCE } from '#common/url-source'
import { listen } from './host-link'
import { storeLink } from './store-link'

const {
  setIsMaximized,
  setIsMinimize,
  setAppVisible,
  setWindowActive,
  setWindowFocused,
  toggleTop,
  onlyUpdateFromSource,
} = storeActions

const ACTIONS = {
  [MAIN_WINDOW_EVENT.MAXIMISED]: [setIsMaximized(true), setWindowActive(true)],
  [MAIN_WINDOW_EVENT.UNMAXIMISED]: [setIsMaximized(false), setWindowActive(true)],
  [MAIN_WINDOW_EVENT.MINIMISED]: [setIsMinimize(true), setWindowActive(false)],
  [MAIN_WINDOW_EVENT.FOCUSED]: [
    setIsMinimize(false),
    setWindowActive(true),
    setWindowFocused(true),
  ],
  [MAIN_WINDOW_EVENT.BLURRED]: [setWindowFocused(false)],
  [MAIN_WINDOW_EVENT.HIDDEN]: [setAppVisible(false), setWindowActive(false)],
  [MAIN_WINDOW_EVENT.SHOWN]: [setAppVisible(true), setWindowActive(true)],
  [MAIN_WINDOW_EVENT.RESTORED_BY_USER]: [onlyUpdateFromSource(URL_SOURCE.任务栏最小化图标)],
  [MAIN_WINDOW_EVENT.ON_TOP]: [toggleTop(true)],
}

/** Keeps the page's store in step with the main window. */
export function followWindowState() {
  for (const channel of Object.values(MAIN_WINDOW_EVENT)) {
    listen(channel, () =>
      storeLink.whenStoreReady(() => {
        for (const action of ACTIONS[channel]) storeLink.dispatch(action)
      }),
    )
  }
}
