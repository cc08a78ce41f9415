import { useSyncExternalStore } from 'react'

/** A timer until midnight would sleep with the computer. */
const INTERVAL = 60_000

/** Whoever tells of times by the user's day is drawn again when another begins, or when he travels. */
export const useToday = () => useSyncExternalStore(follow, today)

function follow(look: () => void): () => void {
  const timer = setInterval(look, INTERVAL)
  document.addEventListener('visibilitychange', look)
  return () => {
    clearInterval(timer)
    document.removeEventListener('visibilitychange', look)
  }
}

function today(): string {
  const now = new Date()
  return `${now.toDateString()} ${now.getTimezoneOffset()}`
}
