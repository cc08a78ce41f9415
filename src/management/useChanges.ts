import { mapValues, pickBy } from 'es-toolkit'
import { useState } from 'react'

/**
 * What a form's user has changed in a record. What others change in it meanwhile stays: also where he
 * has tried something and taken it back.
 */
export function useChanges<Fields extends object>(saved: Fields | undefined) {
  type Changes = Partial<Fields>
  const [typed, setTyped] = useState<Changes>({})
  /** What the record held when he typed. */
  const [known, setKnown] = useState<Changes>({})
  const changes: Changes = pickBy(typed, (value, field) => value !== known[field as keyof Fields])
  return {
    changes,
    edit(changed: Changes) {
      const before = mapValues(changed, (_, field) => saved?.[field as keyof Fields])
      setKnown((now) => ({ ...now, ...before }))
      setTyped((now) => ({ ...now, ...changed }))
    },
    reset: () => setTyped({}),
    /** For these, once they are saved. What was changed meanwhile, or back, is still to be saved. */
    settle: () => setKnown((now) => ({ ...now, ...changes })),
  }
}
