import { useEffect, useRef } from 'react'

const PATIENCE = 300

/** Closes what was shown when the pointer left it, and nothing that opens meanwhile. */
export function useCloseAfterLeave(shown: unknown, close: () => void): () => void {
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined)
  // biome-ignore lint/correctness/useExhaustiveDependencies: each showing has its own end
  useEffect(() => () => clearTimeout(timer.current), [shown])
  return () => {
    clearTimeout(timer.current)
    timer.current = setTimeout(close, PATIENCE)
  }
}
