import { expect, test } from 'vitest'
import { changedParts, joinParts } from './state-parts'

const table = Object.fromEntries(
  Array.from({ length: 1000 }, (_, id) => [`f${id}`, { nick: `成员${id}` }]),
)
const changed = { ...table, f7: { nick: '改名' }, new: {} }
const { f7: _, ...shortened } = table

test('what is stored follows the state through every kind of change', () => {
  const stored = new Map<string, string>()
  const states = [
    { ids: [1, 2], isOpen: true, table },
    { ids: [1], isOpen: false, table },
    { ids: [1], table: changed },
    { ids: [1], table: shortened },
    { table: { a: 1 }, other: { b: 2 } },
    { table: null, other: {} },
    { table: { c: 3 }, other: [1] },
  ]
  for (const [index, state] of states.entries()) {
    for (const [part, text] of changedParts(states[index - 1] ?? {}, state)) {
      if (text === null) stored.delete(part)
      else stored.set(part, text)
    }
    expect(joinParts(stored.values())).toEqual(state)
  }
})

test('a small change of a large table is a small write', () => {
  const texts = [...changedParts({ table }, { table: changed }).values()]
  expect(texts.join('').length).toBeLessThan(JSON.stringify(table).length / 20)
})
