/*
 * Waits for a dialog request with the content source subtype and spreads its params into the
 * picker, whose code comes through a dynamic import. Other events give undefined and open nothing.
 */
import { useChannelDialog } from '../../channels/useChannelDialog'
import { loadedLater } from '../../components/loaded-later'

const Content = loadedLater(async () => (await import('./ContentSourceDialog')).ContentSourceDialog)

/** Picks the topics or the publishers whose posts a sub-channel shows. */
export function ContentSourceSelectModal() {
  const [request, close] = useChannelDialog(({ type, data }) =>
    type === 'SHOW_DIALOG' &&
    typeof data === 'object' &&
    'subType' in data &&
    data.subType === 'DIALOG_CONTENT_SOURCE'
      ? data.params
      : undefined,
  )
  return request && <Content {...request} onClose={close} />
}
