/** The next number of each user's messages on this page. */
export const SEQUENCE_ID_MAP = new Map<string, number>()

export function nextClientSequence(userID: string): number {
  if (!userID) return 0
  const sequence = SEQUENCE_ID_MAP.get(userID) ?? firstOfPage(new Date())
  SEQUENCE_ID_MAP.set(userID, sequence + 1)
  return sequence
}

/** The time of day as digits, with 30 added to hours below 10 so that they keep two digits. */
function firstOfPage(now: Date): number {
  const [hours, minutes, seconds] = [now.getHours(), now.getMinutes(), now.getSeconds()]
  return (hours < 10 ? hours + 30 : hours) * 10_000 + minutes * 100 + seconds
}
