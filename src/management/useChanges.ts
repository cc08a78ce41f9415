import { pickBy } from 'es-toolkit'
import { useState } from 'react'

/**
 * What a form's user has changed in a record. What others change in it meanwhile stays: also where he
 * has tried something and taken it back.
 */
export function useChanges<Fields extends object>(saved: Fields | undefined) {
  type Changes = Partial<Fields>
  const [typed, setTyped] = useState<Changes>({})
  /** What the record held when he began to change it. */
  const [known, setKnown] = useState<Changes>({})
  const changes: Changes = pickBy(typed, (value, field) => value !== known[field as keyof Fields])
  return {
    changes,
    edit(changed: Changes) {
      const shown = { ...saved, ...changes }
      const begun = pickBy(
        { ...saved },
        (value, field) => field in changed && value === shown[field],
      )
      setKnown((now) => ({ ...now, ...begun }))
      setTyped((now) => ({ ...now, ...changed }))
    },
    reset: () => setTyped(known),
    /** For these, once they are saved. What was changed meanwhile, or back, is still to be saved. */
    settle: () => setKnown((now) => ({ ...now, ...changes })),
  }
}
