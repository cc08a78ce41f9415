import { useCallback, useEffect, useRef } from 'react'

/** Gives a signal that aborts when the component goes: what it began ends with it. */
export function useMountedSignal(): () => AbortSignal {
  const mounted = useRef<AbortController>(null)
  useEffect(() => {
    const controller = new AbortController()
    mounted.current = controller
    return () => controller.abort()
  }, [])
  return useCallback(() => mounted.current?.signal ?? AbortSignal.abort(), [])
}
