import type { ChildProcess } from 'node:child_process'
import { join } from 'node:path'
import type { Browser, Page } from 'playwright-core'
import { vi } from 'vitest'
import type { InputEvent, InputEventName } from '#common/engines/input'
import { startApplication as start } from '../../scripts/application.mjs'
import { endChild, exitCode } from '../../scripts/children.mjs'
import { pageStore } from '../../scripts/page-store.mjs'
import { connectBrowser } from './browser-connection'
import { newFolder } from './folders'
import { HostConnection, type HostTask } from './host-connection'
import type { Platform } from './platform'

export interface StartOptions {
  platform: Platform
  /** That of an earlier start, to go on with its data. */
  dataFolder?: string
  /** Who is signed in once it has started. */
  uid?: number
  /** As on the command line: `--os=windows`, a link. */
  args?: string[]
}

/** Starts the application and waits until one can work with its main window. */
export async function startApplication(options: StartOptions): Promise<Application> {
  const application = new Application(options)
  await application.started()
  return application
}

export class Application {
  static readonly running = new Set<Application>()

  readonly dataFolder: string
  /** What the application wrote to the terminal. */
  output = ''

  readonly #options: StartOptions
  #process: ChildProcess
  readonly #socket = join(newFolder('host'), 'control')
  #host: HostConnection | undefined
  #browser: Promise<Browser> | undefined

  constructor(options: StartOptions) {
    this.#options = options
    this.dataFolder = options.dataFolder ?? newFolder('data')
    this.#process = this.#run()
  }

  async started() {
    await vi.waitFor(
      () => {
        if (/^ready/m.test(this.output)) return
        const state =
          this.#process.exitCode === null ? 'The main window is not shown yet' : 'It ended'
        throw new Error(`${state}. Its output:\n${this.output}`)
      },
      { interval: 10 },
    )
    // A page that is still starting overrides what a test does there.
    await pageStore(await this.window('mainWindow'))
  }

  /** The page of the window with this name, once there is one. */
  async window(name: string): Promise<Page> {
    return vi.waitFor(
      async () => {
        const windows = await this.windows()
        const page = windows.get(name)
        if (page) return page
        throw new Error(`No window "${name}", only: ${[...windows.keys()].join(', ')}`)
      },
      { interval: 20 },
    )
  }

  /** The pages of all open windows by name. */
  async windows(): Promise<Map<string, Page>> {
    this.#browser ??= connectBrowser(this.dataFolder)
    const [context] = (await this.#browser).contexts()
    const named = await Promise.all(
      (context?.pages() ?? []).map(async (page) => [await windowName(page), page] as const),
    )
    return new Map(named.filter((entry): entry is [string, Page] => entry[0] !== undefined))
  }

  /**
   * Runs a function in the host process: `app.host(({ electron }) => electron.app.getVersion())`.
   * It travels as text and so can't use anything around it but its argument.
   */
  host<Value, Argument = undefined>(
    task: HostTask<Argument, Value>,
    ...[argument]: Argument extends undefined ? [] : [Argument]
  ): Promise<Awaited<Value>> {
    this.#host ??= new HostConnection(this.#socket)
    return this.#host.run(task, argument as Argument)
  }

  /** Acts as the keyboard or the mouse of the whole system, whichever window has the focus. */
  feedInput(name: InputEventName, details: Partial<InputEvent>): Promise<boolean> {
    return this.host(
      (_context, [name, details]) => {
        const { createRequire } = process.getBuiltinModule('node:module')
        const { feedInput } = createRequire(`${process.env.ZV_LOCAL_ENGINES}/`)('./input.cjs')
        return feedInput(name, details)
      },
      [name, details] as const,
    )
  }

  /** Starts the application again beside this one, on the same data, and gives the exit code. */
  startAgain(...args: string[]): Promise<number> {
    return exitCode(this.#start(args, join(newFolder('host'), 'control')))
  }

  /** Completes with the exit code when the application has ended by itself. */
  ended(): Promise<number> {
    return exitCode(this.#process)
  }

  end(): Promise<number> {
    Application.running.delete(this)
    return endChild(this.#process)
  }

  /** Ends it and starts it again on its data. */
  async restart(): Promise<void> {
    await this.end()
    this.output = ''
    this.#host = undefined
    this.#browser = undefined
    this.#process = this.#run()
    await this.started()
  }

  #run(): ChildProcess {
    const child = this.#start(this.#options.args)
    for (const stream of [child.stdout, child.stderr]) {
      stream?.on('data', (text) => {
        this.output += text
      })
    }
    Application.running.add(this)
    return child
  }

  #start(args: string[] = [], socket = this.#socket) {
    return start({
      dataFolder: this.dataFolder,
      addresses: this.#options.platform.addresses,
      rest: ['--remote-debugging-port=0', ...args],
      output: 'pipe',
      env: {
        ZV_SHELL_CONTROL: socket,
        XDG_CONFIG_HOME: this.dataFolder,
        XDG_CACHE_HOME: join(this.dataFolder, 'cache'),
      },
    })
  }
}

/** Undefined where the page isn't a window of ours, or between two documents. */
async function windowName(page: Page): Promise<string | undefined> {
  try {
    return await page.evaluate(() => globalThis.__HOST_KIVO_SUBWINDOWINFO__?.name)
  } catch {
    return undefined
  }
}
