/** Where a member is now. */
export const ONLINE_STATUS = { NOT_LINE: 0, ON_LINE: 1, ON_VOICE: 2, ON_LIVE: 3 } as const
