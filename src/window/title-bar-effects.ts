import { startAppListening } from '../store/app-store'
import { titleBarSlice } from './title-bar'

const { setWindowActive, toggleMaximized, toggleTop } = titleBarSlice.actions

export function followTitleBar() {
  startAppListening({
    actionCreator: setWindowActive,
    effect: ({ payload: isActive }) => {
      if (isActive) api.toggleTaskFlicker(false)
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
