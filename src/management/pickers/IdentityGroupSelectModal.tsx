/*
 * Waits for a dialog request with the subtype for viewing rights and spreads its params into the
 * audience dialog, which is imported dynamically. Other events give undefined and open nothing.
 */
import { useChannelDialog } from '../../channels/useChannelDialog'
import { loadedLater } from '../../components/loaded-later'

const Content = loadedLater(async () => (await import('./AudienceDialog')).AudienceDialog)

/** Picks who may view a sub-channel, or speak in it. */
export function IdentityGroupSelectModal() {
  const [request, close] = useChannelDialog(({ type, data }) =>
    type === 'SHOW_DIALOG' &&
    typeof data === 'object' &&
    'subType' in data &&
    data.subType === 'DIALOG_CAN_LOOK'
      ? data.params
      : undefined,
  )
  return request && <Content {...request} onClose={close} />
}
