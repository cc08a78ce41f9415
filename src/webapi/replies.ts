import type { ApiEnvelope } from '#common/webapi/types'

/** Whether the server says so itself: the client takes a reply without a code for a success. */
export function hasSucceeded<Data>(
  reply: ApiEnvelope<Data> | undefined,
): reply is ApiEnvelope<Data> {
  const body = reply?.originResponse.data as { error?: number | string | null } | undefined
  return body?.error !== undefined && body.error !== null && Number(body.error) === 0
}

/** With these the server speaks of its own state, whoever asks for whatever. */
const isOutage = (error: number) => error === -1 || (error >= 500 && error < 600)

/** The reply if it says something about what was asked: after an outage there may be one that does. */
export const answerIn = <Reply extends Pick<ApiEnvelope, 'error'>>(reply: Reply | undefined) =>
  reply && !isOutage(reply.error) ? reply : undefined

/** Asks the server for what holds now, past its cache. */
export const askingAnew = (refresh: boolean) => (refresh ? { refresh: 1 } : {})
