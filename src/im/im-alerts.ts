import { modalConfirm } from '../components/ConfirmDialog/modal-confirm'

interface Question {
  content: string
  okText: string
  onOk?: () => void
  /** Without one there is nothing to choose. */
  cancelText?: string
  onCancel?: () => void
  /** Comes last, however the dialog was closed. */
  onClose?: () => void
}

/** The dialogs of the chat's connection. Each is open once at most, and stays wherever the user goes. */
export class ImAlerts {
  readonly #open = new Map<string, () => void>()

  show(key: string, { onClose, ...question }: Question): void {
    if (this.#open.has(key)) return
    const hasChoice = question.cancelText !== undefined
    const close = modalConfirm({
      ...question,
      title: '提示',
      noCancel: !hasChoice,
      closeable: !hasChoice,
      closeByHashChange: false,
      forceShow: true,
      onClose: () => {
        this.#open.delete(key)
        onClose?.()
      },
    })
    this.#open.set(key, close)
  }

  /** Without an answer. */
  close(key: string): void {
    this.#open.get(key)?.()
    this.#open.delete(key)
  }

  closeAll(): void {
    for (const key of this.#open.keys()) this.close(key)
  }
}
