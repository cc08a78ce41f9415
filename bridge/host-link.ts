import type { HostCalls, HostEvents } from '#common/ipc/host-channels'
import type { Answer } from './preload/host-channel'

/** Asks the host. A failure there fails here, with the message that the host's handler gave. */
export async function call<Channel extends keyof HostCalls>(
  channel: Channel,
  ...values: Parameters<HostCalls[Channel]>
): Promise<Answer<Channel>> {
  const reply = await hostChannel.invoke(channel, ...values)
  if (!reply.ok) throw new Error(reply.message)
  return reply.value
}

/** Gives back what removes the listener. */
export function listen<Channel extends keyof HostEvents>(
  channel: Channel,
  listener: (payload: HostEvents[Channel]) => void,
): () => void {
  return hostChannel.on(channel, (_event, payload) => listener(payload))
}
