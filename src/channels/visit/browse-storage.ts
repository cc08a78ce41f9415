import { GSON } from '../../text/json'

const VISITED_KEY = 'ZVCHANNEL_BROWER_HISTORY'
const RED_DOT_KEY = 'zv-channel-post-subchannel-red-dot'

/** With more users than this on one machine the record starts again. */
const MOST_USERS = 50

type Id = number | string

interface Visit {
  fid: Id
  sid: Id
}

// These stand beside the store, so that they can be read before it is restored.

function readVisits(): Record<string, Visit> {
  const visits = GSON.parse(localStorage.getItem(VISITED_KEY)) as Record<string, Visit>
  return Object.keys(visits).length > MOST_USERS ? {} : visits
}

/** Where the user was last. */
export const getBrowerHistoryFromStorage = (uid: Id): Visit | undefined => readVisits()[Number(uid)]

export function storeVisit(uid: Id, visit: Visit) {
  localStorage.setItem(VISITED_KEY, GSON.stringify({ ...readVisits(), [Number(uid)]: visit }))
}

function readRedDots(): Record<string, number> {
  const { redDot } = GSON.parse(localStorage.getItem(RED_DOT_KEY))
  return (redDot ?? {}) as Record<string, number>
}

/**
 * Up to when the user has read a sub-channel's posts; 0 without a mark.
 * @offered
 */
export const getPostSubChannelRedDotTime = (subChannelId: Id): number =>
  readRedDots()[subChannelId] ?? 0

export function storeReadMarks(marks: Record<string, number>) {
  localStorage.setItem(RED_DOT_KEY, GSON.stringify({ redDot: { ...readRedDots(), ...marks } }))
}
