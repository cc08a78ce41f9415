import { REACTION_KINDS } from '../reaction-kinds'
import { type Community, MINUTE } from './community'
import { lin, xia, ye } from './people'

const CHANNEL = 6100001
const HALL = 7100002

/** One message that many agree with, and one with as many kinds as a message can have. */
export function reactions({ now, state }: Community): void {
  const members = Object.keys(state.members[CHANNEL] ?? {}).map(Number)
  const chosen = (uids: number[], ago: number) =>
    uids.map((uid, index) => ({ uid, time: now - ago + index * 1000 }))
  state.reactions[HALL] = {
    2: [
      { id: 1, people: chosen(members, 30 * MINUTE) },
      { id: 5, people: chosen([ye, lin], 25 * MINUTE) },
    ],
    3: REACTION_KINDS.slice(0, 20).map(({ id }) => {
      const people = [id > 10 ? lin : xia, ...(id % 4 === 0 ? [ye] : [])]
      return { id, people: chosen(people, 20 * MINUTE) }
    }),
  }
}
