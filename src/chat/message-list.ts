/** Most items shown at once. */
export const PAGE_SHOW_MESSAGE_NUM_MAX = 100

/** Pixels from the bottom beyond which the list counts as scrolled away from it. */
export const SCROLL_BOTTOM_DISTANCE = 5

/** A higher unread count shows as "999+". */
export const NO_READ_MESSAGE_NUM_MAX = 999

/** Seconds within which a message of the same sender joins the previous one under one header. */
export const MERGE_TIME = 180
