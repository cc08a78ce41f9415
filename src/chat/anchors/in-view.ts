import { type Room, reachesStart } from '../list/room'

type Shown = Pick<Room, 'rows' | 'reader'> & Parameters<typeof reachesStart>[0]

/** Whether the reader sees the message, and not just the end of it at the upper edge. */
export function isInView(room: Shown, sequence: number): boolean {
  const { rows, reader } = room
  const first = rows.findIndex(({ ID }) => ID === reader.first)
  const last = rows.findIndex(({ ID }) => ID === reader.last)
  const place = rows.findIndex((row) => row.sequence === sequence)
  const isWhole = place > first || first === last || (place === 0 && reachesStart(room))
  return place >= 0 && first >= 0 && place >= first && place <= last && isWhole
}
