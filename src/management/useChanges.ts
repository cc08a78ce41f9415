import { pickBy } from 'es-toolkit'
import { useState } from 'react'

/**
 * What a form's user has changed in a record. What others change in it meanwhile stays: also where he
 * has tried something and taken it back.
 */
export function useChanges<Fields extends object>(saved: Fields | undefined) {
  type Changes = Partial<Fields>
  const [changes, setChanges] = useState<Changes>({})
  const without = (fields: Changes, known: Changes | undefined): Changes =>
    pickBy(fields, (value, field) => value !== known?.[field as keyof Fields])
  return {
    changes,
    edit: (changed: Changes) => setChanges((before) => without({ ...before, ...changed }, saved)),
    reset: () => setChanges({}),
    /** For these, once they are saved. What was changed meanwhile is still to be saved. */
    settle: () => setChanges((now) => without(now, changes)),
  }
}
