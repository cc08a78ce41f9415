/** In the expiring storage. Each is followed by the signed-in user's uid. */
export const NOTIFY_STATE_CONFIG_CACHE_KEY = 'CS:NSC:VERSION:'

export const CHANNEL_NOTIFY_STORE_CACHE_KEY = 'STORE:CHANNEL_NOTIFY:'

/** In local storage: from where the user opened the last first-level channel. */
export const LOCAL_STORAGE_FROM_TYPE = 'LOCAL_STORAGE_FROM_TYPE'
