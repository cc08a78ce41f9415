import type { OUT_EVENT } from '#common/im/events'
import type { SubWindowInfo } from '#common/ipc/window'
import type { Api } from './api/api'
import type { LoginBridge } from './api/login'
import type { BridgeEntries } from './entries'
import type { IMMiddleware } from './im/im-middleware'
import type { WebChat } from './im/web-chat'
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
  /** The IM client's class and the names of its events, in the main window only. */
  var pzim: typeof IMMiddleware | undefined
  var IM_EVENT: typeof OUT_EVENT | undefined
  /** Makes what stands in for the IM service's web client, with a local platform alone. */
  var createWebChat: (() => Promise<WebChat>) | undefined
  /** The page's own IM client, once it has made one. */
  var pcim: IMMiddleware | undefined
}
