import { MESSAGE_BOX, type WindowName, type WindowSize } from '#common/ipc/window'
import { api } from './api/api'
import { call } from './host-link'
import { ZvRTCMiddleware } from './voice/zv-rtc-middleware'
import { WindowBroadcastRenderer } from './window-bus'

const withBus = () => ({ windowBroadcast: new WindowBroadcastRenderer() })

/** What only the window of that name gets. */
const entries = {
  mainWindow: () => ({ ...api, ...withBus(), zvRTCMiddleware: new ZvRTCMiddleware() }),
  loginBox: withBus,
  'image-cropper': withBus,
  createChannel: withBus,
  messageBox: () => ({
    ...withBus(),
    resizeWindow: (size: WindowSize) => call(MESSAGE_BOX.RESIZE, size),
  }),
} satisfies Record<WindowName, () => object>

export type BridgeEntries = { [Name in WindowName]: ReturnType<(typeof entries)[Name]> }

/** Holds the entry of that window alone, and nothing for a name that no window kind has. */
export function ownEntry(name: string): Partial<BridgeEntries> {
  return Object.hasOwn(entries, name) ? { [name]: entries[name as WindowName]() } : {}
}
