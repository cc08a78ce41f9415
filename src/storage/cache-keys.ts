/**
 * Keys of the expiring storage. Each is followed by the signed-in user's uid.
 * @public
 */
export const NOTIFY_STATE_CONFIG_CACHE_KEY = 'CS:NSC:VERSION:'
/** @public */
export const CHANNEL_NOTIFY_STORE_CACHE_KEY = 'STORE:CHANNEL_NOTIFY:'
