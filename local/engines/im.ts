/*
 * Creates IM instances that talk to the local platform over a WebSocket. The host has to call
 * InitSDK first, and the platform's address has to be configured; otherwise there is no instance.
 */
import type { ImEngine } from '#common/engines/im'
import { IM_PATH } from '#common/im/protocol'
import { Instance } from './im/instance'

let isInitialised = false

/** Keeps nothing on this machine: every history page comes from the platform. */
export const ZVIMManager: ImEngine['ZVIMManager'] = {
  InitSDK() {
    isInitialised = true
  },
  CreateInstance(_sdkAppID, plugin) {
    const platform = process.env.ZV_LOCAL_PLATFORM
    if (!isInitialised || !platform) return undefined
    return new Instance(platform.replace(/^http/, 'ws') + IM_PATH, plugin)
  },
  DestroyInstance(instance) {
    instance.Logout()
  },
  UninitSDK() {
    isInitialised = false
  },
}
