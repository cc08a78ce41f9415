import { IPC_EVENT, type NoticeOptions } from '#common/ipc/general'
import { call } from '../host-link'

/**
 * Shows a system notice and completes when the user has clicked or closed it. Only on Windows the
 * host draws it; it answers false for a notice without a group.
 */
export async function messageNotification(
  notice: NoticeOptions,
): Promise<'click' | 'dismiss' | false> {
  if (hostChannel.environment.platform === 'windows') {
    return call(IPC_EVENT.MESSAGE_NOTIFICATION, notice)
  }
  if ((await Notification.requestPermission()) !== 'granted') return 'dismiss'
  const { title, body, icon } = notice
  const shown = new Notification(title, { body, icon, silent: true })
  const outcome = await new Promise<'click' | 'dismiss'>((resolve) => {
    shown.onclick = () => resolve('click')
    shown.onclose = () => resolve('dismiss')
  })
  if (outcome === 'click') await call(IPC_EVENT.MESSAGE_NOTIFICATION_CLICK).catch(() => {})
  return outcome
}
