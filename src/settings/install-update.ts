import { notify } from '../components/ToastHost/notify'
import { defaultLogger } from '../log/page-log'

/** The application quits and comes back in its new version. */
export async function installUpdate(): Promise<void> {
  try {
    await api.updateChannel()
  } catch (error) {
    defaultLogger.error('The update can not be installed', error)
    notify('error', '网络异常，请稍后再试')
  }
}
