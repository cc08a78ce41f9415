import { useEffect, useEffectEvent } from 'react'
import { keepTrying } from './keep-trying'

/** Repeats what a place needs and could not load for as long as it fails. */
export function useRetries(hasFailed: boolean, load: () => unknown) {
  const retry = useEffectEvent(load)
  useEffect(() => (hasFailed ? keepTrying(() => retry()) : undefined), [hasFailed])
}
