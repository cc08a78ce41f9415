/** Most items shown at once. */
export const PAGE_SHOW_MESSAGE_NUM_MAX = 100

/** Pixels from the bottom beyond which the list counts as scrolled away from it. */
export const SCROLL_BOTTOM_DISTANCE = 5

/**
 * Milliseconds before the tip about new messages shows.
 * @planned
 */
export const SHOW_MESSAGE_TIP_DELAY = 200

/**
 * A higher unread count shows as "999+".
 * @planned
 */
export const NO_READ_MESSAGE_NUM_MAX = 999

/**
 * Pixels from the top within which scrolling up loads older messages.
 * @planned
 */
export const SKELETON_HEIGHT_ADD = 110

/** Seconds within which a message of the same sender joins the previous one under one header. */
export const MERGE_TIME = 180

/**
 * The stream on which the list tells what changed in it.
 * @planned
 */
export const CHAT_MESSAGE_UPDATE_STREAM = 'CHAT_MESSAGE_UPDATE_STREAM'

/**
 * Sent with `ID` and `foldEnable` when a message finds whether its text is long enough to fold.
 * @planned
 */
export const TEXT_COMMON_EVENT = { TEXT_FOLD_ENABLE: 'TEXT_FOLD_ENABLE' } as const
