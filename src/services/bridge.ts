import type { Api } from '#bridge/api/api'
import type { BridgeEntries } from '#bridge/entries'
import type {} from '#bridge/globals'
import type { WindowName } from '#common/ipc/window'

export type BridgeHandle<Name extends WindowName> = BridgeEntries[Name] & {
  api: Api
  bridge: BridgeEntries[Name]
}

/**
 * The way to what the bridge offers this window alone. Modules take it while they load, which may
 * be before the bridge has published anything, so it looks a member up when that is used.
 */
export function getBridge<Name extends WindowName>(name: Name): BridgeHandle<Name> {
  const get = (_target: object, member: string | symbol) => {
    if (member === 'api') return globalThis.api
    const entry: object | undefined = globalThis.channelBridge?.[name]
    return member === 'bridge' || !entry ? entry : Reflect.get(entry, member)
  }
  return new Proxy({}, { get }) as BridgeHandle<Name>
}
