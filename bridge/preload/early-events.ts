import { ipcRenderer } from 'electron'
import { MAIN_WINDOW_EVENT } from '#common/ipc/window'

type Listener = Parameters<typeof ipcRenderer.on>[1]

const channels: readonly string[] = Object.values(MAIN_WINDOW_EVENT)
const events: [channel: string, ...values: Parameters<Listener>][] = []
const listeners = new Map<string, Listener>()
const keepers = channels.map((channel) => {
  const keep: Listener = (...values) => events.push([channel, ...values])
  ipcRenderer.on(channel, keep)
  return () => ipcRenderer.off(channel, keep)
})

/**
 * Called when the page begins to listen on a channel. The window may have been shown before that:
 * what it told until then is handed over in order, once the page has set up all its listeners.
 */
export function handOverEarlyEvents(channel: string, listener: Listener) {
  if (keepers.length === 0 || !channels.includes(channel)) return
  if (listeners.size === 0) queueMicrotask(handOver)
  listeners.set(channel, listener)
}

function handOver() {
  for (const stopKeeping of keepers.splice(0)) stopKeeping()
  for (const [channel, ...values] of events.splice(0)) listeners.get(channel)?.(...values)
}
