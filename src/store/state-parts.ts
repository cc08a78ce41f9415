import { isPlainObject, mapValues } from 'es-toolkit'

type Table = Record<string, unknown>

const noEntries: Table = {}

const isTable = (value: unknown): value is Table => isPlainObject(value)

const tableAt = (state: object, field: string): Table => {
  const value = (state as Table)[field]
  return isTable(value) ? value : noEntries
}

/** Entries of a table lie together by how their ids end, some hundred in a large one. */
const endingOf = (id: string) => id.slice(-2)

function changedEndings(before: Table, after: Table): Set<string> {
  const endings = new Set<string>()
  for (const id in after) if (after[id] !== before[id]) endings.add(endingOf(id))
  for (const id in before) if (!(id in after)) endings.add(endingOf(id))
  return endings
}

/**
 * The texts to write so that a kept state follows, by the name of their part: all that isn't a table,
 * and of tables the entries around those that have changed. Null stands for a part that is gone.
 */
export function changedParts(before: object, after: object): Map<string, string | null> {
  const main = mapValues(after as Table, (value) => (isTable(value) ? noEntries : value))
  const parts = new Map<string, string | null>([['', JSON.stringify(main)]])
  for (const field of Object.keys({ ...before, ...after })) {
    const [old, table] = [tableAt(before, field), tableAt(after, field)]
    if (old === table) continue
    const entries = new Map<string, [id: string, entry: unknown][]>()
    for (const ending of changedEndings(old, table)) entries.set(ending, [])
    for (const id in table) entries.get(endingOf(id))?.push([id, table[id]])
    for (const [ending, some] of entries) {
      const part = { [field]: Object.fromEntries(some) }
      parts.set(`${field}/${ending}`, some.length > 0 ? JSON.stringify(part) : null)
    }
  }
  return parts
}

/** The state that such parts make up. */
export function joinParts(texts: Iterable<string>): Table {
  const state: Table = {}
  for (const text of texts) {
    for (const [field, value] of Object.entries<unknown>(JSON.parse(text))) {
      const table = state[field]
      if (isTable(table) && isTable(value)) Object.assign(table, value)
      else state[field] = value
    }
  }
  return state
}
