/** In the expiring storage. Each is followed by the signed-in user's uid. */
export const NOTIFY_STATE_CONFIG_CACHE_KEY = 'CS:NSC:VERSION:'

export const CHANNEL_NOTIFY_STORE_CACHE_KEY = 'STORE:CHANNEL_NOTIFY:'

/** In local storage: from where the user opened the last first-level channel. */
export const LOCAL_STORAGE_FROM_TYPE = 'LOCAL_STORAGE_FROM_TYPE'

/**
 * In local storage: the last lottery that each sub-channel has announced.
 * @planned
 */
export const LOCAL_STORAGE_LOTTERY_ID = 'LOCAL_STORAGE_LOTTERY_ID'

/**
 * In memory, as long as the page lives: the pinned message that the user has closed in each sub-channel.
 * @planned
 */
export const LOCAL_LAST_CLOSE_TOP_MSG = 'LOCAL_LAST_CLOSE_TOP_MSG'
