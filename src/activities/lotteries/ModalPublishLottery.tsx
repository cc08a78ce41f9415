/*
 * Shows the lottery dialog when 'CLICK_PUBLISH_LOTTERY' is emitted, with its content brought in by
 * a dynamic import, until it is closed.
 */
import { loadedLater } from '../../components/loaded-later'
import { useDialogRequest } from '../../services/dialog-bus/useDialogRequest'

const Content = loadedLater(async () => (await import('./PublishLottery')).PublishLottery)

export function ModalPublishLottery() {
  const [request, close] = useDialogRequest(({ type, data }) =>
    type === 'CLICK_PUBLISH_LOTTERY' ? data : undefined,
  )
  return request && <Content onClose={close} />
}
