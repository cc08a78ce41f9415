import { useRef, useState } from 'react'

/** What is clicked while the last click still works does nothing. */
export function useOneAtATime(): [isBusy: boolean, run: (task: () => Promise<unknown>) => void] {
  const isRunning = useRef(false)
  const [isBusy, setBusy] = useState(false)
  const run = async (task: () => Promise<unknown>) => {
    if (isRunning.current) return
    isRunning.current = true
    setBusy(true)
    try {
      await task()
    } finally {
      isRunning.current = false
      setBusy(false)
    }
  }
  return [isBusy, run]
}
