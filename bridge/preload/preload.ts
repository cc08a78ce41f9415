import { contextBridge, ipcRenderer } from 'electron'
import { HOST_CHANNELS } from '#common/ipc/host-channels'
import { readWindowArgument } from '#common/window-environment'
import { handOverEarlyEvents } from './early-events'
import type { HostChannel } from './host-channel'
import { ignoreSideButtons, tellPresses } from './presses'

function listed(channel: string): string {
  if (!HOST_CHANNELS.has(channel)) throw new Error(`There is no host channel "${channel}"`)
  return channel
}

const makeHostChannel = (): HostChannel => ({
  environment: readWindowArgument(process.argv),
  on(channel, listener) {
    // The real event would hand the page an object that sends on any channel.
    const forward: Parameters<typeof ipcRenderer.on>[1] = (_event, payload) => listener({}, payload)
    ipcRenderer.on(listed(channel), forward)
    handOverEarlyEvents(channel, forward)
    return () => {
      ipcRenderer.off(channel, forward)
    }
  },
  send(channel, ...payload) {
    ipcRenderer.send(listed(channel), ...payload)
  },
  async invoke(channel, ...values) {
    return ipcRenderer.invoke(listed(channel), ...values)
  },
})

tellPresses()
ignoreSideButtons()
// Frames show pages of others, which get nothing.
if (process.isMainFrame) contextBridge.exposeInMainWorld('hostChannel', makeHostChannel())
