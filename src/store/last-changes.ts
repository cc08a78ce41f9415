import { getBridge } from '../services/bridge'
import type { SliceKeeper } from './slice-keeper'

/** Writes what slices keep while there is time for it: nobody may come back to a hidden window. */
export function keepLastChanges(keeper: SliceKeeper) {
  document.addEventListener('visibilitychange', () => {
    if (document.hidden) keeper.write()
  })
  window.addEventListener('pagehide', () => keeper.writeLast())
  getBridge('mainWindow').windowBroadcast.handle('onBeforeQuit', () => keeper.write())
}
