type Id = number

export interface OrderedGroup {
  id: Id
  sidList: Id[]
}

/** Where something lands: beside another of its kind, or at the beginning of a group. */
type Side = 'before' | 'after'

export type OrderMove =
  | { kind: 'group'; id: Id; side: Side; target: Id }
  | { kind: 'room'; id: Id; groupId: Id; side?: Side; target?: Id }

function insert(list: readonly Id[], id: Id, target: Id | undefined, side: Side = 'before'): Id[] {
  const others = list.filter((other) => other !== id)
  const at = target === undefined ? 0 : others.indexOf(target)
  if (at < 0) return [...list]
  return others.toSpliced(target !== undefined && side === 'after' ? at + 1 : at, 0, id)
}

function applyMove<Group extends OrderedGroup>(groups: readonly Group[], move: OrderMove): Group[] {
  if (move.kind === 'group') {
    const ids = groups.map(({ id }) => id)
    const order = insert(ids, move.id, move.target, move.side)
    // None is put on top, where what belongs to no group stays.
    if (!ids.includes(move.id) || order[0] === move.id) return [...groups]
    return order.map((id) => groups.find((group) => group.id === id) as Group)
  }
  const isHeld = groups.some(({ sidList }) => sidList.includes(move.id))
  const target = groups.find(({ id }) => id === move.groupId)
  const isThere = move.target === undefined || target?.sidList.includes(move.target)
  if (!isHeld || !target || !isThere) return [...groups]
  return groups.map((group) => {
    if (group === target) {
      return { ...group, sidList: insert(group.sidList, move.id, move.target, move.side) }
    }
    return group.sidList.includes(move.id)
      ? { ...group, sidList: group.sidList.filter((id) => id !== move.id) }
      : group
  })
}

/** Moves are kept by what they are beside, so that they fit an order that has changed since. */
export const applyMoves = <Group extends OrderedGroup>(
  groups: readonly Group[],
  moves: readonly OrderMove[],
): Group[] => moves.reduce<Group[]>(applyMove, [...groups])

export const changesOrder = (groups: readonly OrderedGroup[], move: OrderMove): boolean => {
  const write = (order: readonly OrderedGroup[]) =>
    JSON.stringify(order.map(({ id, sidList }) => [id, sidList]))
  return write(applyMoves(groups, [move])) !== write(groups)
}
