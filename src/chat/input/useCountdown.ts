import { useEffect, useReducer } from 'react'

/** Milliseconds until then in whole seconds, by the clock: timers sleep with the computer. */
export function useCountdown(end: number): number {
  const [, tick] = useReducer((ticks: number) => ticks + 1, 0)
  const waiting = Math.max(0, end - Date.now())
  useEffect(() => {
    if (waiting === 0) return
    const timer = setTimeout(tick, waiting % 1000 || 1000)
    return () => clearTimeout(timer)
  }, [waiting])
  return Math.ceil(waiting / 1000) * 1000
}
