import { desktopCapturer, dialog, shell, systemPreferences } from 'electron'
import { env } from '../config/env'

const SETTINGS = 'x-apple.systempreferences:com.apple.preference.security?Privacy_ScreenCapture'

/** Some systems know no such permission. */
export const hasScreenCapturePermission = () =>
  (systemPreferences.getMediaAccessStatus?.('screen') ?? 'granted') === 'granted'

let isAsking = false

/** Leads the user to the system's settings, where alone he can allow it. */
export async function askScreenCapturePermission(): Promise<boolean> {
  if (hasScreenCapturePermission()) return true
  if (isAsking) return false
  isAsking = true
  try {
    const { APP_NAME } = env
    const { response } = await dialog.showMessageBox({
      type: 'info',
      message: `${APP_NAME}需要截图的权限, 请前往“系统偏好设置 -> 安全性与隐私 -> 屏幕录制“，勾选${APP_NAME}。`,
      buttons: ['取消', '确定'],
      defaultId: 1,
      cancelId: 0,
    })
    if (response === 1) {
      // The system lists only who has asked for a screen before.
      await desktopCapturer.getSources({ types: ['screen'] }).catch(() => {})
      await shell.openExternal(SETTINGS)
    }
  } finally {
    isAsking = false
  }
  return false
}
