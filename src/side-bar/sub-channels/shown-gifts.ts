import { readPlace } from '../../channels/visit/place'
import { reportSignTipShow } from '../side-bar-dots'

const EXPOSURE = 3
const reported = new Set<number>()
let reportedAt = ''

/** Each gift is reported once for every room that its user looks at meanwhile. */
export function reportShownGift(firstChannelId: number, id: number, key = ''): void {
  const place = Object.values(readPlace()).join()
  if (place !== reportedAt) reported.clear()
  reportedAt = place
  if (reported.has(id)) return
  reported.add(id)
  reportSignTipShow(firstChannelId, id, key, EXPOSURE)
}
