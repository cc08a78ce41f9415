import { connect } from 'node:net'
import { createInterface } from 'node:readline'

/** What a function that runs in the host process gets to work with. */
export interface HostContext {
  electron: typeof import('electron')
  /** What the browser can't show, to look at and to answer. */
  standIn: Pick<typeof import('../../local/shell/dialog'), 'openDialogs'> &
    Pick<typeof import('../../local/shell/global-shortcut'), 'pressShortcut'> &
    Pick<typeof import('../../local/shell/open-menus'), 'clickItem' | 'openMenus'> &
    Pick<typeof import('../../local/shell/notification'), 'shownNotifications'> &
    Pick<typeof import('../../local/shell/open-external'), 'opened'> &
    Pick<typeof import('../../local/shell/screen'), 'changeDisplays' | 'placePointer'> &
    Pick<typeof import('../../local/shell/system-preferences'), 'mediaAccess'> &
    Pick<typeof import('../../local/shell/tray'), 'trays' | 'useTray'>
}

export type HostTask<Argument, Value> = (context: HostContext, argument: Argument) => Value

interface Answer {
  id: number
  value?: unknown
  error?: string
}

/** Runs functions in the host process. They travel as text and so can't use what is around them. */
export class HostConnection {
  readonly #socket
  readonly #waiting = new Map<number, (answer: Answer) => void>()
  #count = 0

  constructor(path: string) {
    this.#socket = connect(path)
    this.#socket.on('close', () => this.#fail('The application has ended'))
    createInterface({ input: this.#socket })
      .on('line', (line) => {
        const answer: Answer = JSON.parse(line)
        this.#waiting.get(answer.id)?.(answer)
      })
      .on('error', (error: Error) => this.#fail(error.message))
  }

  run<Argument, Value>(
    task: HostTask<Argument, Value>,
    argument: Argument,
  ): Promise<Awaited<Value>> {
    const id = ++this.#count
    return new Promise((resolve, reject) => {
      this.#waiting.set(id, ({ value, error }) => {
        this.#waiting.delete(id)
        if (error === undefined) resolve(value as Awaited<Value>)
        else reject(new Error(error))
      })
      this.#socket.write(`${JSON.stringify({ id, source: `${task}`, argument })}\n`)
    })
  }

  close() {
    this.#socket.destroy()
  }

  #fail(error: string) {
    for (const [id, settle] of this.#waiting) settle({ id, error })
  }
}
