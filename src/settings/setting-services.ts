import { Service } from '../signin/service-base'
import { pcSettingSlice } from './pc-setting'
import { updateSlice } from './update'

type Payload<Action extends (payload: never) => unknown> = Parameters<Action>[0]

const { updatePcSettings, updateShortcutKeySettings, updateMinimizeSettings } =
  pcSettingSlice.actions
const { updateChange, updateStatusChange } = updateSlice.actions

/** Changes the application's settings and what is known of its next version. */
export class SettingServices extends Service {
  updatePcSetting(settings: Payload<typeof updatePcSettings>) {
    this.dispatch(updatePcSettings(settings))
  }

  updateScreenshotSetting(keys: string[]) {
    this.dispatch(updateShortcutKeySettings({ screenshot_keys: keys }))
  }

  updateCommonSetting(settings: Payload<typeof updateMinimizeSettings>) {
    this.dispatch(updateMinimizeSettings(settings))
  }

  updateChange(update: Payload<typeof updateChange>) {
    this.dispatch(updateChange(update))
  }

  updateStatusChange(update: Payload<typeof updateStatusChange>) {
    this.dispatch(updateStatusChange(update))
  }
}
