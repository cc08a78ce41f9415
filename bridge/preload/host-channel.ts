import type { HostCalls, HostEvents, HostSends } from '#common/ipc/host-channels'
import type { HostReply } from '#common/ipc/reply'
import type { WindowEnvironment } from '#common/window-environment'

/** What a call gets once the host has answered. */
export type Answer<Channel extends keyof HostCalls> = Awaited<ReturnType<HostCalls[Channel]>>

type Payload<Value> = Value extends undefined ? [] : [payload: Value]

/** The page global through which everything reaches the host. */
export interface HostChannel {
  /** Gives back what removes the listener. */
  on<Channel extends keyof HostEvents>(
    channel: Channel,
    listener: (event: Record<string, never>, payload: HostEvents[Channel]) => void,
  ): () => void
  send<Channel extends keyof HostSends>(
    channel: Channel,
    ...payload: Payload<HostSends[Channel]>
  ): void
  invoke<Channel extends keyof HostCalls>(
    channel: Channel,
    ...values: Parameters<HostCalls[Channel]>
  ): Promise<HostReply<Answer<Channel>>>
  environment: WindowEnvironment
}
