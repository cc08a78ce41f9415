import { expect, test } from 'vitest'
import { type SideBarRow, toKey } from '../sub-channels/rows'
import { toDrop } from './drops'

const room = (id: number, groupId: number): SideBarRow => ({ kind: 'room', id, groupId })
const group = (id: number): SideBarRow => ({ kind: 'group', id, name: `${id}`, isFolded: false })
const rows = [room(1, 0), group(5), room(2, 5), room(3, 5), group(6), group(7), room(4, 7)]

const write = (drop: ReturnType<typeof toDrop>) => drop && `${drop.at} ${drop.key}`

test.each([
  ['room 1', 'room 3', 'after', 'after room 3'],
  ['room 1', 'group 6', 'before', 'into group 6'],
  ['room 1', 'room 1', 'after', undefined],
  ['room 2', 'room 3', 'before', undefined],
  ['room 2', 'group 5', 'after', undefined],
  ['group 7', 'group 5', 'after', 'before group 5'],
  ['group 7', 'room 3', 'before', 'after room 3'],
  ['group 7', 'group 6', 'after', undefined],
  ['group 7', 'room 1', 'after', 'after room 1'],
  ['group 7', 'room 1', 'before', undefined],
  ['group 7', 'room 4', 'after', undefined],
] as const)('%s on %s, %s its middle, lands %s', (dragged, over, half, landing) => {
  const find = (key: string) => rows.find((row) => toKey(row) === key) as SideBarRow
  expect(write(toDrop(rows, find(dragged), find(over), half))).toBe(landing)
})

test('a room can leave all groups, also where it is the first that does', () => {
  const [, ...grouped] = rows
  const [first, dragged] = grouped as [SideBarRow, SideBarRow]
  const drop = toDrop(grouped, dragged, first, 'before', true)
  expect(drop).toMatchObject({ at: 'before', move: { groupId: 0 } })
  expect(write(toDrop(grouped, room(4, 7), first, 'before', false))).toBe('into group 5')
})
