import type { Persistor } from 'redux-persist'
import { getBridge } from '../services/bridge'
import { storeStorage } from './store-storage'

/** Writes what slices keep while there is time for it: nobody may come back to a hidden window. */
export function keepLastChanges(persistor: Persistor) {
  async function write() {
    const written = persistor.flush()
    storeStorage.hurry()
    await written
  }
  document.addEventListener('visibilitychange', () => {
    if (document.hidden) write()
  })
  window.addEventListener('pagehide', () => {
    persistor.flush()
    storeStorage.writeLast()
  })
  getBridge('mainWindow').windowBroadcast.handle('onBeforeQuit', write)
}
