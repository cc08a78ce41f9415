import { defaultLogger } from '../log/page-log'
import { startAppListening } from '../store/app-store'

/** The tray acts on the user's settings from the start on, and after every change. */
export function followTraySettings(): void {
  let isTold = false
  startAppListening({
    predicate: (_action, now, before) => !isTold || now.user.pcSetting !== before.user.pcSetting,
    async effect(_action, { getOriginalState, getState }) {
      const { taskbar_blinking, minimize } = getState().user.pcSetting
      const before = getOriginalState().user.pcSetting
      const isSame = taskbar_blinking === before.taskbar_blinking && minimize === before.minimize
      if (isTold && isSame) return
      isTold = true
      try {
        await api.tray.toggleTrayFlicker(taskbar_blinking)
        await api.tray.toggleEnableQuitWhenClose(!minimize)
      } catch (error) {
        defaultLogger.warn('The tray does not know the settings', error)
      }
    },
  })
}
