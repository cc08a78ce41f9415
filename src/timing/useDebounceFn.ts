import { debounce } from 'es-toolkit'
import { useEffect, useMemo, useRef } from 'react'

/** Calls the newest version of the function once calls have ceased for `wait` milliseconds. */
export function useDebounceFn<Arguments extends unknown[]>(
  fn: (...args: Arguments) => void,
  wait = 200,
) {
  const newest = useRef(fn)
  useEffect(() => {
    newest.current = fn
  })
  const debounced = useMemo(
    () => debounce((...args: Arguments) => newest.current(...args), wait),
    [wait],
  )
  useEffect(() => () => debounced.cancel(), [debounced])
  return debounced
}
