import { application } from './application.ts'
import { announce, hasDesktop, runTool } from './desktop-tools.ts'
import { messageBoxArguments, openFileArguments, saveFileArguments } from './zenity.ts'

type Parent = Electron.BaseWindow | undefined

/** A dialog that waits until a person, or a test in their place, answers it. */
abstract class WaitingDialog<Options, Result> {
  readonly options: Options
  readonly window: Parent
  readonly result: Promise<Result>
  #resolve!: (result: Result) => void
  #stopTool: (() => void) | undefined

  constructor(window: Parent, options: Options) {
    this.window = window
    this.options = options
    this.result = new Promise((resolve) => {
      this.#resolve = resolve
    })
  }

  abstract cancel(): void

  protected finish(result: Result): void {
    const at = openDialogs.indexOf(this as unknown as OpenDialog)
    if (at < 0) throw new Error('The dialog is already answered')
    openDialogs.splice(at, 1)
    this.window?.off('closed', this.#cancel)
    this.#stopTool?.()
    this.#resolve(result)
  }

  /** Shows the dialog where someone sees it; `read` answers it with what the person chose. */
  protected show(summary: string, args: string[], read: (output: string) => void): void {
    openDialogs.push(this as unknown as OpenDialog)
    this.window?.once('closed', this.#cancel)
    if (!hasDesktop()) {
      announce(summary)
      return
    }
    const tool = runTool('zenity', args)
    this.#stopTool = tool.stop
    tool.finished.then(
      ({ code, output }) => {
        if (!openDialogs.includes(this as unknown as OpenDialog)) return
        // 1 is also what zenity ends with for buttons of ours; all else means it showed nothing.
        if (code === 0 || code === 1) read(output.toString().replace(/\n$/, ''))
        else announce(summary)
      },
      () => announce(summary),
    )
  }

  #cancel = () => this.cancel()
}

/** The button that Esc and the window's close button stand for. */
export function findCancelButton(options: Electron.MessageBoxOptions): number {
  if (options.cancelId !== undefined) return options.cancelId
  const buttons = options.buttons ?? []
  const named = buttons.findIndex((label) => ['cancel', 'no'].includes(label.toLowerCase()))
  if (named >= 0) return named
  return options.defaultId === 0 && buttons.length > 1 ? 1 : 0
}

export class MessageBox extends WaitingDialog<
  Electron.MessageBoxOptions,
  Electron.MessageBoxReturnValue
> {
  readonly kind = 'message'
  readonly buttons: string[]

  constructor(window: Parent, options: Electron.MessageBoxOptions) {
    super(window, options)
    this.buttons = options.buttons?.length ? options.buttons : ['OK']
    this.show(
      `A message box waits for an answer: ${options.message} [${this.buttons.join('] [')}]`,
      messageBoxArguments(options, this.buttons),
      (label) => (this.buttons.includes(label) ? this.answer(label) : this.cancel()),
    )
  }

  /** Presses a button, named by its label or its place in the row. */
  answer(button: string | number, checkboxChecked = this.options.checkboxChecked ?? false): void {
    const response = typeof button === 'number' ? button : this.buttons.indexOf(button)
    if (this.buttons[response] === undefined) {
      throw new Error(`The dialog has no button "${button}", but: ${this.buttons.join(', ')}`)
    }
    this.finish({ response, checkboxChecked })
  }

  cancel(): void {
    this.finish({
      response: findCancelButton(this.options),
      checkboxChecked: this.options.checkboxChecked ?? false,
    })
  }
}

export class OpenFileDialog extends WaitingDialog<
  Electron.OpenDialogOptions,
  Electron.OpenDialogReturnValue
> {
  readonly kind = 'open'
  constructor(window: Parent, options: Electron.OpenDialogOptions) {
    super(window, options)
    this.show(
      `A dialog waits for files to open: ${options.title ?? ''}`,
      openFileArguments(options),
      (output) => (output ? this.answer(output.split('\n')) : this.cancel()),
    )
  }

  answer(paths: string | string[]): void {
    const filePaths = [paths].flat()
    if (filePaths.length === 0) throw new Error('The dialog takes at least one path')
    if (filePaths.length > 1 && !this.options.properties?.includes('multiSelections')) {
      throw new Error('The dialog takes one path only')
    }
    this.finish({ canceled: false, filePaths })
  }

  cancel(): void {
    this.finish({ canceled: true, filePaths: [] })
  }
}

export class SaveFileDialog extends WaitingDialog<
  Electron.SaveDialogOptions,
  Electron.SaveDialogReturnValue
> {
  readonly kind = 'save'
  constructor(window: Parent, options: Electron.SaveDialogOptions) {
    super(window, options)
    this.show(
      `A dialog waits for a place to save: ${options.title ?? ''}`,
      saveFileArguments(options),
      (output) => (output ? this.answer(output) : this.cancel()),
    )
  }

  answer(filePath: string): void {
    if (!filePath) throw new Error('The dialog takes a path')
    this.finish({ canceled: false, filePath })
  }

  cancel(): void {
    this.finish({ canceled: true, filePath: '' })
  }
}

export type OpenDialog = MessageBox | OpenFileDialog | SaveFileDialog

/** The dialogs that wait for an answer, the oldest first. */
export const openDialogs: OpenDialog[] = []

function requireReady(): void {
  if (!application.isReady()) {
    throw new Error('dialog module can only be used after app is ready')
  }
}

/** Electron takes the parent window first or leaves it out. */
function separate<Options>(first: Parent | Options, second?: Options): [Parent, Options] {
  return second ? [first as Parent, second] : [undefined, first as Options]
}

function showMessageBox(
  first: Electron.BaseWindow | Electron.MessageBoxOptions,
  second?: Electron.MessageBoxOptions,
): Promise<Electron.MessageBoxReturnValue> {
  requireReady()
  const [window, options] = separate<Electron.MessageBoxOptions>(first, second)
  if (options.checkboxChecked && !options.checkboxLabel) {
    throw new Error('checkboxChecked requires that checkboxLabel also be passed')
  }
  const box = new MessageBox(window, options)
  const { signal } = options
  if (signal) {
    const abort = () => box.cancel()
    if (signal.aborted) abort()
    else signal.addEventListener('abort', abort, { once: true })
    box.result.then(() => signal.removeEventListener('abort', abort))
  }
  return box.result
}

function showOpenDialog(
  first: Electron.BaseWindow | Electron.OpenDialogOptions,
  second?: Electron.OpenDialogOptions,
): Promise<Electron.OpenDialogReturnValue> {
  requireReady()
  return new OpenFileDialog(...separate<Electron.OpenDialogOptions>(first, second)).result
}

function showSaveDialog(
  first: Electron.BaseWindow | Electron.SaveDialogOptions,
  second?: Electron.SaveDialogOptions,
): Promise<Electron.SaveDialogReturnValue> {
  requireReady()
  return new SaveFileDialog(...separate<Electron.SaveDialogOptions>(first, second)).result
}

/**
 * Unlike Electron's, the error box does not stop the process until it is closed: nothing could
 * close it then. Before the application is ready it is a line on stderr, as in Electron on Linux.
 */
function showErrorBox(title: string, content: string): void {
  if (application.isReady()) {
    new MessageBox(undefined, { type: 'error', title, message: title, detail: content })
  } else {
    process.stderr.write(`${title}\n${content}\n`)
  }
}

export const dialog = {
  showMessageBox,
  showOpenDialog,
  showSaveDialog,
  showErrorBox,
} satisfies Pick<
  Electron.Dialog,
  'showMessageBox' | 'showOpenDialog' | 'showSaveDialog' | 'showErrorBox'
>
