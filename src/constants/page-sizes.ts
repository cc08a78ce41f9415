/**
 * Joined channels asked for at once.
 * @public
 */
export const lv1ChannelPageSize = 20
