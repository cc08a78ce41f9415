import type { HostCalls } from '#common/ipc/host-channels'
import type { IMInvokeReply, ImRequests } from '#common/ipc/im'
import { call } from '../host-link'
import { logger } from '../logger'

/** Asks the IM side of the host. Where that refuses, it fails with the error record of the host. */
export async function ipcInvoke<Channel extends keyof ImRequests>(
  channel: Channel,
  ...values: Parameters<HostCalls[Channel]>
) {
  logger.info(channel)
  type Reply = IMInvokeReply<ReturnType<ImRequests[Channel]>> | undefined
  const reply = (await call(channel, ...values)) as Reply
  if (reply?.type === 'resolved') return reply.payload
  if (reply?.type === 'rejected') throw parseRecord(reply.payload)
  throw new Error('连接失败, 请稍后再试')
}

function parseRecord(text: string): unknown {
  try {
    return JSON.parse(text)
  } catch {
    return {}
  }
}
