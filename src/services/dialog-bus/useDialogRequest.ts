import { useCallback, useState } from 'react'
import type { InteractEvent } from './events'
import { useInteractEvents } from './useInteractEvents'

/**
 * What a dialog was opened for, while it is open, and what closes it. `read` finds that in the events
 * of the bus: a request opens the dialog, or shows it for something else, and null closes it. Other
 * events give nothing.
 */
export function useDialogRequest<Request>(
  read: (event: InteractEvent) => Request | null | undefined,
): [request: Request | undefined, close: () => void] {
  const [request, setRequest] = useState<Request>()
  const close = useCallback(() => setRequest(undefined), [])
  useInteractEvents((event) => {
    const asked = event.type === 'DESTORY_ALL' ? null : read(event)
    if (asked !== undefined) setRequest(() => asked ?? undefined)
  })
  return [request, close]
}
