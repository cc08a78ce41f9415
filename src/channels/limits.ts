/** Joined channels asked for at once. */
export const lv1ChannelPageSize = 20

/**
 * Passwords of sub-channels that the client keeps in memory: as many as can be counted.
 * @offered
 */
export const PASSWORD_CACHE_LIMIT = Number.MAX_SAFE_INTEGER
