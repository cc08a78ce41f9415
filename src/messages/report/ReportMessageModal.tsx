import { loadedLater } from '../../components/loaded-later'
import { useDialogRequest } from '../../services/dialog-bus/useDialogRequest'

const Report = loadedLater(async () => (await import('./Report')).Report)

/** Tells the platform of a message that breaks its rules. */
export function ReportMessageModal() {
  const [target, close] = useDialogRequest(({ type, data }) => {
    if (type === 'SHOW_REPORT') return data
    return type === 'CLOSE_REPORT' ? null : undefined
  })
  return target && <Report target={target} onClose={close} />
}
