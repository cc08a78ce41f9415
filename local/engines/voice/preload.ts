import { contextBridge, ipcRenderer } from 'electron'
import { CHANNEL, type EngineLink } from './messages'

const link: EngineLink = {
  tell: (name, ...values) => ipcRenderer.send(CHANNEL, name, ...values),
  listen(take) {
    ipcRenderer.on(CHANNEL, (_event, name, ...values) => take(name, ...values))
  },
}

contextBridge.exposeInMainWorld('engineLink', link)
