import type { InteractEvent } from '../services/dialog-bus/events'
import { useDialogRequest } from '../services/dialog-bus/useDialogRequest'
import { useCurrentVisitChannelID, useIsChannelGone } from './visit/current-visit'

/**
 * What a dialog of the open channel was opened for, as in `useDialogRequest`, with that channel. Its
 * requests go there whatever is open by then, and it closes when another channel opens or this one
 * is dissolved.
 */
export function useChannelDialog<Request extends object>(
  read: (event: InteractEvent) => Request | null | undefined,
) {
  const firstChannelId = useCurrentVisitChannelID('firstChannelId')
  const isGone = useIsChannelGone()
  const [request, close] = useDialogRequest((event) => {
    const asked = read(event)
    return asked && { ...asked, firstChannelId }
  })
  const isOver = request !== undefined && (isGone || request.firstChannelId !== firstChannelId)
  if (isOver) close()
  return [isOver ? undefined : request, close] as const
}
