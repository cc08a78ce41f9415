import type { ReactNode } from 'react'
import { flushSync } from 'react-dom'
import { createRoot } from 'react-dom/client'
import { LatestLoad } from '../../services/latest-load'
import type { ConfirmDialogProps } from './ConfirmDialog'
import type { InputConfirmDialogProps } from './InputConfirmDialog'

type Close = () => void

interface ConfirmOptions extends ConfirmDialogProps {
  /** Stays when all confirmations are closed together. */
  forceShow?: boolean
  /** Called last, however it ends. */
  onGone?: Close
}

interface InputConfirmOptions extends Omit<InputConfirmDialogProps, 'onOk' | 'onInput'> {
  onOk?: (text: string) => unknown
  onGone?: Close
}

const openConfirms = new Set<Close>()

/**
 * Asks outside the page's own tree, so that services can ask as well. The answered function closes
 * the confirmation without calling `onClose`.
 */
export function modalConfirm({ onClose, onGone, forceShow, ...props }: ConfirmOptions): Close {
  const close = mount(async () => {
    const { ConfirmDialog } = await import('./ConfirmDialog')
    return <ConfirmDialog {...props} onClose={() => closeAfter(onClose, close)} />
  }, onGone)
  if (!forceShow) openConfirms.add(close)
  return close
}

/** Asks for a text in the same way. */
export function inputModalConfirm({ onClose, onOk, onGone, ...props }: InputConfirmOptions): Close {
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
  }, onGone)
  openConfirms.add(close)
  return close
}

/** "gone" where nobody answered: it was closed together with others, or its reason went away. */
export type Answer = 'ok' | 'cancel' | 'closed' | 'gone'

/** Asks and waits. Each question has one answer, and closes as soon as the signal says so. */
export function ask(options: ConfirmOptions, signal?: AbortSignal): Promise<Answer> {
  return waitForAnswer(modalConfirm, options, signal)
}

/** The same for a text. What `onOk` promises decides whether the dialog closes. */
export function askForText(options: InputConfirmOptions, signal?: AbortSignal): Promise<Answer> {
  return waitForAnswer(inputModalConfirm, options, signal)
}

function waitForAnswer<Options extends ConfirmOptions | InputConfirmOptions>(
  open: (options: Options) => Close,
  options: Options,
  signal?: AbortSignal,
): Promise<Answer> {
  return new Promise((resolve) => {
    if (signal?.aborted) {
      resolve('gone')
      return
    }
    let answer: Answer = 'gone'
    const close = open({
      ...options,
      onCancel() {
        answer = 'cancel'
        options.onCancel?.()
      },
      onOk(text: string) {
        const outcome = options.onOk?.(text)
        if (!options.okIsAsync) answer = 'ok'
        else if (outcome instanceof Promise) {
          return outcome.then((isDone) => {
            if (isDone) answer = 'ok'
            return isDone
          })
        }
        return outcome
      },
      onClose() {
        if (answer === 'gone') answer = 'closed'
        options.onClose?.()
      },
      onGone() {
        signal?.removeEventListener('abort', close)
        options.onGone?.()
        resolve(answer)
      },
    })
    signal?.addEventListener('abort', close, { once: true })
  })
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
function mount(load: () => Promise<ReactNode>, onGone?: Close): Close {
  const element = document.createElement('div')
  // Until the dialog is there: a second click at once would ask once more.
  element.style.cssText = 'position: fixed; inset: 0; z-index: var(--layer-dialog)'
  document.body.append(element)
  const root = createRoot(element)
  const dialogs = new LatestLoad()
  const isWanted = dialogs.start()
  const close = () => {
    if (!element.isConnected) return
    dialogs.end()
    openConfirms.delete(close)
    root.unmount()
    element.remove()
    onGone?.()
  }
  load().then((dialog) => {
    if (isWanted()) flushSync(() => root.render(dialog))
    element.removeAttribute('style')
  }, close)
  return close
}
