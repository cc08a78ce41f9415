import { type SideBarRow, toKey } from '../sub-channels/rows'
import { changesOrder, type OrderedGroup, type OrderMove } from './order-moves'

type Side = 'before' | 'after'

/** Where a drop would go, and the row that shows it. */
export interface Drop {
  move: OrderMove
  key: string
  at: Side | 'into'
}

/**
 * What a drop on this half of a row means. Nothing where what is dragged can't go, or where all would
 * look the same: hidden rooms may stand between the shown ones, and nobody means to move past them.
 */
export function toDrop(
  rows: readonly SideBarRow[],
  dragged: SideBarRow,
  over: SideBarRow,
  half: Side,
  /** Whether rooms can stand above all groups, also where none does. */
  hasTop = false,
): Drop | undefined {
  const isTop = hasTop && half === 'before' && over === rows[0] && over.kind === 'group'
  const drop =
    isTop && dragged.kind === 'room' ? toTop(dragged.id, over) : findDrop(rows, dragged, over, half)
  return drop && changesOrder(shownOrder(rows), drop.move) ? drop : undefined
}

const toTop = (id: number, first: SideBarRow): Drop => ({
  move: { kind: 'room', id, groupId: 0 },
  key: toKey(first),
  at: 'before',
})

function findDrop(
  rows: readonly SideBarRow[],
  dragged: SideBarRow,
  over: SideBarRow,
  half: Side,
): Drop | undefined {
  if (toKey(dragged) === toKey(over)) return undefined
  if (dragged.kind === 'group') return toGroupDrop(rows, dragged.id, over, half)
  const { id } = dragged
  if (over.kind === 'group') {
    return { move: { kind: 'room', id, groupId: over.id }, key: toKey(over), at: 'into' }
  }
  const { id: target, groupId } = over
  return { move: { kind: 'room', id, groupId, side: half, target }, key: toKey(over), at: half }
}

function shownOrder(rows: readonly SideBarRow[]): OrderedGroup[] {
  const ids = new Set([0, ...rows.map(groupOf)])
  const inGroup = (id: number) =>
    rows.filter((row) => row.kind === 'room' && row.groupId === id).map((row) => row.id)
  return [...ids].map((id) => ({ id, sidList: inGroup(id) }))
}

const groupOf = (row: SideBarRow) => (row.kind === 'group' ? row.id : row.groupId)

/** A group lands above or below all of another one, whichever end is nearer. */
function toGroupDrop(
  rows: readonly SideBarRow[],
  id: number,
  over: SideBarRow,
  half: Side,
): Drop | undefined {
  const target = groupOf(over)
  const ofTarget = rows.filter((row) => groupOf(row) === target)
  const place = ofTarget.findIndex((row) => toKey(row) === toKey(over)) + (half === 'after' ? 1 : 0)
  const side = place <= ofTarget.length / 2 ? 'before' : 'after'
  const edge = side === 'before' ? ofTarget[0] : ofTarget.at(-1)
  // What belongs to no group stays on top.
  if (!edge || target === id || (target === 0 && side === 'before')) return undefined
  return { move: { kind: 'group', id, side, target }, key: toKey(edge), at: side }
}
