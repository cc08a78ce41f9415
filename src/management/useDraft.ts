import { useState } from 'react'

/** What the user makes of a saved value. A newer one takes its place. */
export function useDraft<Value extends string | number | boolean>(saved: Value) {
  const [draft, setDraft] = useState(saved)
  const [lastSaved, setLastSaved] = useState(saved)
  if (saved !== lastSaved) {
    setLastSaved(saved)
    setDraft(saved)
  }
  return [draft, setDraft] as const
}
