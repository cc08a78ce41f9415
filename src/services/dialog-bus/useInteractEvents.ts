import { useEffect, useEffectEvent } from 'react'
import { useService } from '../service-look-up'
import type { InteractEvent } from './events'
import { InteractServices } from './interact-services'

/** Hears the dialog bus while the component is mounted. */
export function useInteractEvents(listener: (event: InteractEvent) => void): void {
  const bus = useService(InteractServices)
  const hear = useEffectEvent(listener)
  useEffect(() => {
    const subscription = bus.get$().subscribe((event) => hear(event))
    return () => subscription.unsubscribe()
  }, [bus])
}
