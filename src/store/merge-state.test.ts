import { produce } from 'immer'
import { expect, test } from 'vitest'
import { mergeState } from './merge-state'

test.each([
  { name: 'keys that source lacks stay', from: { a: 1 }, with: { b: 2 }, gives: { a: 1, b: 2 } },
  {
    name: 'a nested record comes to equal its new value',
    from: { a: 1, b: { x: 2, y: 3 } },
    with: { b: { x: 1 } },
    gives: { a: 1, b: { x: 1 } },
  },
  {
    name: 'the deep form removes keys on every level',
    from: { a: 1, b: { x: 2, y: 3 } },
    with: { b: { x: 2 } },
    deep: true,
    gives: { b: { x: 2 } },
  },
  { name: 'lists get shorter', from: { a: [1, 2, 3] }, with: { a: [1, 2] }, gives: { a: [1, 2] } },
  { name: 'an absent target', from: undefined, with: { a: 1 }, gives: { a: 1 } },
  { name: 'an absent source', from: { a: 1 }, with: undefined, gives: undefined },
  { name: 'another kind', from: { a: { x: 1 } }, with: { a: [1] }, gives: { a: [1] } },
])('$name', ({ from, with: source, deep, gives }) => {
  expect(mergeState(structuredClone(from), source, deep)).toEqual(gives)
})

test('what does not change keeps its identity, also inside a reducer', () => {
  const state = {
    users: { lin: { name: '林' }, xia: { name: '夏' } },
    list: [{ id: 1 }, { id: 2 }],
  }
  const source = {
    users: { lin: { name: '林' }, xia: { name: '夏天' } },
    list: [{ id: 1 }, { id: 3 }],
  }
  const after = produce(state, (draft) => mergeState(draft, source, true))
  expect(after).toEqual(source)
  expect(after.users.lin).toBe(state.users.lin)
  expect(after.list[0]).toBe(state.list[0])
  expect(produce(after, (draft) => mergeState(draft, structuredClone(source), true))).toBe(after)
})
