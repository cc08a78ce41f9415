import type { ApiEnvelope } from '#common/webapi/types'

/** Whether the server says so itself: the client takes a reply without a code for a success. */
export function hasSucceeded<Data>(
  reply: ApiEnvelope<Data> | undefined,
): reply is ApiEnvelope<Data> {
  const body = reply?.originResponse.data as { error?: number | string | null } | undefined
  return body?.error !== undefined && body.error !== null && Number(body.error) === 0
}

/** Asks the server for what holds now, past its cache. */
export const askingAnew = (refresh: boolean) => (refresh ? { refresh: 1 } : {})
