import { original } from '@reduxjs/toolkit'
import { isEqual } from 'es-toolkit'

/** Whether a record already says all of this. To write it again would draw and store it again. */
export const says = (record: object | undefined, changes: object): boolean =>
  record !== undefined &&
  Object.entries(changes).every(([field, value]) => isEqual(Reflect.get(record, field), value))

/**
 * The records that have something new for a table within a reducer. Lists of a thousand are loaded
 * again and again, and hardly anything in them changes.
 */
export function onlyNews<Entity extends object>(
  table: Record<string | number, object>,
  records: readonly Entity[] | Record<string, Entity>,
  toId: (record: Entity) => number | string,
): Entity[] {
  const known = original(table) ?? {}
  return Object.values(records).filter((record) => !says(known[toId(record)], record))
}
