import type { BrowserWindow } from 'electron'
import { RTCIpcEvents } from '#common/ipc/voice'
import { loadEngine } from '../engines/load'
import { tell } from '../ipc/answer'
import { loginRecord } from '../signin/login-record'
import { lastTasks } from '../startup/hold-quit'
import type { BaseWindow } from '../windows/base-window'
import { answerRequests } from './answer-requests'
import { ZvRTCIpc } from './zv-rtc-ipc'

const library = loadEngine('voice')

/** Answers the voice requests of the main window's page until the application quits. */
export function registeZvRtcIpc(getMainWindow: () => BrowserWindow | undefined) {
  const rtc = new ZvRTCIpc(library, (event) => {
    const page = getMainWindow()?.webContents
    if (page) tell(page, RTCIpcEvents.RTC_EVENT_BUS, event)
  })
  answerRequests(rtc, leaveWithPage(rtc))
  lastTasks.add(() => rtc.quit())
  loginRecord.on('userChange', () => rtc.leave('用户退出登录或者token不存在'))
}

/** Nobody could hang up any more: a page that is loaded again knows nothing of its connection. */
function leaveWithPage(rtc: ZvRTCIpc) {
  const followed = new WeakSet<BaseWindow>()
  return (own: BaseWindow) => {
    if (followed.has(own)) return
    followed.add(own)
    own.webContents.on('did-navigate', () => rtc.leave('页面重载'))
    own.webContents.on('render-process-gone', () => rtc.leave('渲染进程退出'))
    own.window.on('closed', () => rtc.leave('窗口关闭'))
  }
}
