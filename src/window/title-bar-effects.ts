import { startAppListening } from '../store/app-store'
import { titleBarSlice } from './title-bar'

/** The tray leads past the room that was left open. */
const UNTIL_SEEN = 1000

const { hasSeenWindow, setWindowActive, toggleMaximized, toggleTop } = titleBarSlice.actions

export function followTitleBar() {
  startAppListening({
    actionCreator: setWindowActive,
    effect: async ({ payload: isActive }, { cancelActiveListeners, delay, dispatch }) => {
      cancelActiveListeners()
      if (!isActive) return
      api.toggleTaskFlicker(false)
      await delay(UNTIL_SEEN)
      dispatch(hasSeenWindow())
    },
  })
  startAppListening({
    actionCreator: toggleMaximized,
    effect: (_action, { getState }) => {
      if (getState().common.titleBar.isMaximized) api.maxmumWindow()
      else api.unmaxmumWindow()
    },
  })
  startAppListening({
    actionCreator: toggleTop,
    effect: ({ payload: isTop }) => {
      if (isTop) api.setTopWindow()
      else api.cancleTopWindow()
    },
  })
}
