import type { SubWindowInfo } from '#common/channels/window'
import type { Api } from './api/api'
import type { LoginBridge } from './api/login'
import type { BridgeEntries } from './entries'
import type { HostChannel } from './preload/host-channel'
import type { bridgeInfo as BridgeInfo } from './window-info'

declare global {
  var hostChannel: HostChannel
  var bridgeInfo: typeof BridgeInfo
  var api: Api
  var login: LoginBridge
  /** Set by the host and by the bridge, whichever comes first. */
  var __HOST_KIVO_SUBWINDOWINFO__: SubWindowInfo | undefined
  var channelBridge: Partial<BridgeEntries>
}
