/** Joined channels asked for at once. */
export const lv1ChannelPageSize = 20
