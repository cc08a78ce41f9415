import { LOOSE } from '#common/channels/loose'
import { getSingleInstance } from '../services/service-look-up'
import { SettingServices } from '../services/setting-services'

/** What the host tells the page at any time of its life. */
export function followHostEvents() {
  const settings = getSingleInstance(SettingServices)
  hostChannel.on(LOOSE.UPDATE_FOUND, (_event, found) => {
    if (found) settings.updateChange({ update_status: 'idle', version: found.info.version })
  })
  hostChannel.on(LOOSE.UPDATE_PROGRESS, (_event, loaded) => {
    if (loaded) {
      const { percent } = loaded.progress
      settings.updateStatusChange({ update_status: 'pending', percent })
    }
  })
  hostChannel.on(LOOSE.UPDATE_DOWNLOADED, (_event, update) => {
    if (update) settings.updateStatusChange({ update_status: 'ready' })
  })
}
