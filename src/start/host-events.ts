import { TRAY_IPC_EVENTS } from '#common/ipc/tray'
import { UPDATES } from '#common/ipc/updates'
import { dot } from '../analytics/dots'
import { modalConfirm } from '../components/ConfirmDialog/modal-confirm'
import { getSingleInstance } from '../services/service-look-up'
import { installUpdate } from '../settings/install-update'
import { SettingServices } from '../settings/setting-services'

/** What the host tells the page at any time of its life. */
export function followHostEvents() {
  const settings = getSingleInstance(SettingServices)
  hostChannel.on(UPDATES.UPDATE_FOUND, (_event, found) => {
    if (found) settings.updateChange({ update_status: 'idle', version: found.info.version })
  })
  hostChannel.on(UPDATES.UPDATE_PROGRESS, (_event, loaded) => {
    if (loaded) {
      const { percent } = loaded.progress
      settings.updateStatusChange({ update_status: 'pending', percent })
    }
  })
  hostChannel.on(UPDATES.UPDATE_DOWNLOADED, (_event, update) => {
    if (update) settings.updateStatusChange({ update_status: 'ready' })
  })
  let closeLastFailure = () => {}
  hostChannel.on(UPDATES.UPDATE_FAILED, (_event, failure) => {
    if (!failure) return
    closeLastFailure()
    closeLastFailure = modalConfirm({
      title: '更新出错了！',
      content: messageOf(failure.error),
      okText: '请重试',
      onOk() {
        installUpdate()
        settings.updateStatusChange({ update_status: 'idle' })
      },
    })
  })
  hostChannel.on(TRAY_IPC_EVENTS.ON_TRAY_ICON_CLICK, (_event, click) => {
    if (!click) return
    const ext = { _click_result: click.type === 'showChannel' ? '2' : '' }
    dot.click('200500K07001', ext)
  })
}

const messageOf = (error: unknown) =>
  typeof error === 'object' && error !== null && 'message' in error ? String(error.message) : ''
