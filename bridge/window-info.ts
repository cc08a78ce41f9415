import { IPC_EVENT } from '#common/ipc/general'
import type { SubWindowInfo } from '#common/ipc/window'
import { call } from './host-link'

/** Completes with what the host tells this window's page about its window. */
export async function whenBridgeReady(): Promise<SubWindowInfo> {
  if (globalThis.__HOST_KIVO_SUBWINDOWINFO__) return globalThis.__HOST_KIVO_SUBWINDOWINFO__
  const answer = await call(IPC_EVENT.GET_WINDOW_INFO)
  if (answer) globalThis.__HOST_KIVO_SUBWINDOWINFO__ = answer
  // The host may have set the global while its answer was on the way.
  return globalThis.__HOST_KIVO_SUBWINDOWINFO__ ?? whenHostSetsInfo()
}

function whenHostSetsInfo(): Promise<SubWindowInfo> {
  return new Promise((resolve) => {
    const check = (event: MessageEvent) => {
      const info = globalThis.__HOST_KIVO_SUBWINDOWINFO__
      if (!info || event.data?.type !== '_host_subwindowinfo_ready') return
      removeEventListener('message', check)
      resolve(info)
    }
    addEventListener('message', check)
  })
}

export const bridgeInfo = {
  whenBridgeReady,
  getInitialParams: (): Partial<SubWindowInfo> => globalThis.__HOST_KIVO_SUBWINDOWINFO__ ?? {},
}
