import { useCallback, useInsertionEffect, useRef } from 'react'

/**
 * Runs fn only while no earlier run is pending: for buttons and requests that must not run twice.
 * A refused call completes with nothing. beforeEach runs at every call, refused or not.
 */
export function useLockFn<Values extends unknown[], Result>(
  fn: (...values: Values) => Result | Promise<Result>,
  beforeEach?: () => void,
): (...values: Values) => Promise<Result | undefined> {
  const isPending = useRef(false)
  const latestBeforeEach = useRef(beforeEach)
  useInsertionEffect(() => {
    latestBeforeEach.current = beforeEach
  })

  return useCallback(
    async (...values) => {
      latestBeforeEach.current?.()
      if (isPending.current) return undefined
      isPending.current = true
      try {
        return await fn(...values)
      } finally {
        isPending.current = false
      }
    },
    [fn],
  )
}
