/** The id that stands for no channel. */
export const INVALID_CHANNEL_ID = 0

/** Ids come as numbers and, from routes and the server, as texts. */
export function isChannelId(value: unknown): value is number | string {
  return (typeof value === 'number' || typeof value === 'string') && Number(value) > 0
}

export function toSafeChannelId(value?: number | string | null): number {
  return Number(value || INVALID_CHANNEL_ID)
}
