import { expect, test } from 'vitest'
import { applyMoves, type OrderedGroup, type OrderMove } from './order-moves'

const groups: OrderedGroup[] = [
  { id: 0, sidList: [1] },
  { id: 5, sidList: [2, 3, 4] },
  { id: 6, sidList: [] },
]
const write = (order: OrderedGroup[]) =>
  order.map(({ id, sidList }) => `${id}:${sidList}`).join(' ')

test.each<[string, OrderMove, string]>([
  [
    'a room within its group',
    { kind: 'room', id: 4, groupId: 5, side: 'before', target: 2 },
    '0:1 5:4,2,3 6:',
  ],
  [
    'a room to another group',
    { kind: 'room', id: 1, groupId: 5, side: 'after', target: 4 },
    '0: 5:2,3,4,1 6:',
  ],
  ['a room to an empty group', { kind: 'room', id: 3, groupId: 6 }, '0:1 5:2,4 6:3'],
  ['a group', { kind: 'group', id: 6, side: 'before', target: 5 }, '0:1 6: 5:2,3,4'],
  [
    'no group above what belongs to none',
    { kind: 'group', id: 6, side: 'before', target: 0 },
    '0:1 5:2,3,4 6:',
  ],
  [
    'nothing beside a room that is gone',
    { kind: 'room', id: 1, groupId: 5, side: 'after', target: 9 },
    '0:1 5:2,3,4 6:',
  ],
])('moves %s', (_case, move, order) => {
  expect(write(applyMoves(groups, [move]))).toBe(order)
})

test('where every room has a group, the first one can go down', () => {
  const named = groups.slice(1)
  const down: OrderMove = { kind: 'group', id: 5, side: 'after', target: 6 }
  const up: OrderMove = { kind: 'group', id: 6, side: 'before', target: 5 }
  expect(write(applyMoves(named, [down]))).toBe('6: 5:2,3,4')
  expect(write(applyMoves(named, [up]))).toBe('5:2,3,4 6:')
})

test('moves hold in an order that has changed meanwhile', () => {
  const newer = [groups[0], { id: 5, sidList: [8, 2, 3, 4] }, groups[2]] as OrderedGroup[]
  const moves: OrderMove[] = [
    { kind: 'room', id: 4, groupId: 5, side: 'before', target: 2 },
    { kind: 'group', id: 6, side: 'after', target: 0 },
  ]
  expect(write(applyMoves(newer, moves))).toBe('0:1 6: 5:8,4,2,3')
})
