import { useEffect, useState } from 'react'

const WAIT_FOR_NEXT = 60

/**
 * Seconds until the next code may be asked for, and what begins them. Another number needn't wait
 * for its first code.
 */
export function useCodeWait(recipient: string): [secondsLeft: number, begin: () => void] {
  const [wait, setWait] = useState({ recipient, seconds: 0 })
  useEffect(() => {
    if (wait.seconds === 0) return
    const timer = setTimeout(() => setWait({ ...wait, seconds: wait.seconds - 1 }), 1000)
    return () => clearTimeout(timer)
  }, [wait])
  const secondsLeft = wait.recipient === recipient ? wait.seconds : 0
  return [secondsLeft, () => setWait({ recipient, seconds: WAIT_FOR_NEXT })]
}
