import { expect, test } from 'vitest'
import type { SubChannelGroup } from '../../channels/rooms/groups'
import { toKey, toRows } from './rows'

const group = (id: number, sidList: number[], foldState?: boolean): SubChannelGroup => ({
  key: `${id}:1`,
  id,
  belongFirstChannelId: 1,
  name: id === 0 ? '' : `组${id}`,
  type: 1,
  sidList,
  ...(foldState !== undefined && { foldState }),
})
const POST = 2
const types: Record<number, number> = { 10: 1, 11: POST, 12: 1, 13: 3 }

test.each([
  ['plain rows, without empty groups', false, 'room 10,room 12,group 2'],
  ['empty groups for who may order them', true, 'room 10,room 12,group 2,group 3'],
])('shows %s', (_case, withEmptyGroups, keys) => {
  const groups = [group(0, [10, 11, 99, 12]), group(2, [13], true), group(3, [])]
  const rows = toRows(groups, { typeOf: (sid) => types[sid], withEmptyGroups })
  expect(rows.map(toKey).join()).toBe(keys)
})
