import type { ReactNode } from 'react'
import { createRoot } from 'react-dom/client'
import { LatestLoad } from '../../services/latest-load'
import type { ConfirmDialogProps } from './ConfirmDialog'
import type { InputConfirmDialogProps } from './InputConfirmDialog'

type Close = () => void

interface ConfirmOptions extends ConfirmDialogProps {
  /** Stays when all confirmations are closed together. */
  forceShow?: boolean
}

interface InputConfirmOptions extends Omit<InputConfirmDialogProps, 'onOk' | 'onInput'> {
  onOk?: (text: string) => unknown
}

const openConfirms = new Set<Close>()

/**
 * Asks outside the page's own tree, so that services can ask as well. The answered function closes
 * the confirmation without calling `onClose`.
 */
export function modalConfirm({ onClose, forceShow, ...props }: ConfirmOptions): Close {
  const close = mount(async () => {
    const { ConfirmDialog } = await import('./ConfirmDialog')
    return <ConfirmDialog {...props} onClose={() => closeAfter(onClose, close)} />
  })
  if (!forceShow) openConfirms.add(close)
  return close
}

/** Asks for a text in the same way. */
export function inputModalConfirm({ onClose, onOk, ...props }: InputConfirmOptions): Close {
  let text = props.inputDefaultValue ?? ''
  const close = mount(async () => {
    const { InputConfirmDialog } = await import('./InputConfirmDialog')
    return (
      <InputConfirmDialog
        {...props}
        onInput={(typed) => {
          text = typed
        }}
        onOk={() => onOk?.(text)}
        onClose={() => closeAfter(onClose, close)}
      />
    )
  })
  openConfirms.add(close)
  return close
}

export function closeAllModalConfirms(): void {
  for (const close of openConfirms) close()
}

function closeAfter(onClose: Close | undefined, close: Close) {
  try {
    onClose?.()
  } finally {
    close()
  }
}

/** The dialogs load when first needed: pages start without them. */
function mount(load: () => Promise<ReactNode>): Close {
  const element = document.createElement('div')
  document.body.append(element)
  const root = createRoot(element)
  const dialogs = new LatestLoad()
  const isWanted = dialogs.start()
  load().then((dialog) => {
    if (isWanted()) root.render(dialog)
  })
  const close = () => {
    dialogs.end()
    openConfirms.delete(close)
    root.unmount()
    element.remove()
  }
  return close
}
