import { EventEmitter } from 'node:events'
import { mkdirSync } from 'node:fs'
import { homedir, tmpdir } from 'node:os'
import { join } from 'node:path'
import { application } from './application'
import { BrowserWindow } from './browser-window'
import { createEvent } from './event'
import { SingleInstance } from './single-instance'

interface Package {
  name: string
  productName?: string
  version: string
}

/** The application's command line: switches of its start and those that it appends itself. */
class CommandLine {
  private readonly switches = new Map<string, string>()

  constructor(args: readonly string[]) {
    for (const argument of args) {
      const [, name, value = ''] = argument.match(/^--([^=]+)(?:=(.*))?$/s) ?? []
      if (name) this.switches.set(name, value)
    }
  }

  /** What the application appended goes on to the browser. */
  readonly appended: string[] = []

  appendSwitch(name: string, value = ''): void {
    this.switches.set(name, value)
    this.appended.push(value ? `--${name}=${value}` : `--${name}`)
  }

  hasSwitch(name: string): boolean {
    return this.switches.has(name)
  }

  getSwitchValue(name: string): string {
    return this.switches.get(name) ?? ''
  }
}

export class App extends EventEmitter {
  readonly isPackaged = false
  readonly commandLine: CommandLine
  name: string
  private readonly version: string
  private readonly paths: Record<string, string>
  private readonly protocols = new Set<string>()
  private readonly readiness: { promise: Promise<void>; resolve: () => void }
  private ready = false
  private instance?: SingleInstance
  private quitting = false
  private badge = ''
  private readonly macDock = {
    setBadge: (text: string) => {
      this.badge = text
    },
    getBadge: () => this.badge,
  }

  constructor(
    private readonly appFolder: string,
    packageRecord: Package,
    args: readonly string[],
  ) {
    super()
    this.setMaxListeners(0)
    this.name = packageRecord.productName ?? packageRecord.name
    this.version = packageRecord.version
    this.commandLine = new CommandLine(args)
    const appData = process.env.XDG_CONFIG_HOME || join(homedir(), '.config')
    const userData = this.commandLine.getSwitchValue('user-data-dir')
    this.paths = {
      home: homedir(),
      appData,
      userData: userData || join(appData, this.name),
      temp: tmpdir(),
      exe: process.execPath,
      module: process.execPath,
      desktop: join(homedir(), 'Desktop'),
      documents: join(homedir(), 'Documents'),
      downloads: join(homedir(), 'Downloads'),
      pictures: join(homedir(), 'Pictures'),
      music: join(homedir(), 'Music'),
      videos: join(homedir(), 'Videos'),
    }
    let resolve = () => {}
    const promise = new Promise<void>((done) => {
      resolve = done
    })
    this.readiness = { promise, resolve }
  }

  getVersion(): string {
    return this.version
  }

  getAppPath(): string {
    return this.appFolder
  }

  getPath(name: string): string {
    if (name === 'sessionData') return this.paths.sessionData ?? this.getPath('userData')
    if (name === 'logs') return this.paths.logs ?? join(this.getPath('userData'), 'logs')
    if (name === 'crashDumps')
      return this.paths.crashDumps ?? join(this.getPath('userData'), 'Crashpad')
    const path = this.paths[name]
    if (!path) throw new Error(`Failed to get '${name}' path`)
    if (name === 'userData') mkdirSync(path, { recursive: true })
    return path
  }

  setPath(name: string, path: string): void {
    this.paths[name] = path
  }

  /** Only macOS has one. */
  get dock() {
    return application.os === 'darwin' ? this.macDock : undefined
  }

  isReady(): boolean {
    return this.ready
  }

  whenReady(): Promise<void> {
    return this.readiness.promise
  }

  becomeReady(): void {
    this.ready = true
    this.emit('ready', createEvent(), {})
    this.readiness.resolve()
  }

  disableHardwareAcceleration(): void {
    if (this.ready) {
      throw new Error('app.disableHardwareAcceleration() can only be called before app is ready')
    }
    this.commandLine.appendSwitch('disable-gpu')
  }

  requestSingleInstanceLock(additionalData: unknown = null): boolean {
    const instance = this.ownInstance()
    if (instance.acquire()) {
      this.listenForStarts(instance)
      return true
    }
    instance.report({ argv: process.argv, workingDirectory: process.cwd(), additionalData })
    return false
  }

  hasSingleInstanceLock(): boolean {
    return this.instance?.isHeld ?? false
  }

  releaseSingleInstanceLock(): void {
    this.instance?.release()
  }

  /** The browser's profile can't be shared, whether or not the application asked for the lock. */
  ownsDataFolder(): boolean {
    return this.ownInstance().acquire()
  }

  setAsDefaultProtocolClient(protocol: string, _path?: string, _args?: string[]): boolean {
    this.protocols.add(protocol)
    return true
  }

  removeAsDefaultProtocolClient(protocol: string): boolean {
    return this.protocols.delete(protocol)
  }

  isDefaultProtocolClient(protocol: string): boolean {
    return this.protocols.has(protocol)
  }

  /** Only Windows groups windows by it. */
  setAppUserModelId(_id: string): void {}

  focus(): void {
    BrowserWindow.getAllWindows()
      .find((window) => window.isVisible())
      ?.focus()
  }

  /** Closes every window first: one that refuses keeps the application running. */
  quit(): void {
    if (this.quitting) return
    const event = createEvent()
    this.emit('before-quit', event)
    if (event.defaultPrevented) return
    this.quitting = true
    const windows = BrowserWindow.getAllWindows()
    for (const window of windows) window.close()
    if (windows.length === 0) this.endQuit()
  }

  cancelQuit(): void {
    this.quitting = false
  }

  private endQuit(): void {
    const event = createEvent()
    this.emit('will-quit', event)
    if (event.defaultPrevented) this.quitting = false
    else this.exit()
  }

  exit(code = 0): void {
    if (this.exiting) return
    this.exiting = true
    for (const window of BrowserWindow.getAllWindows()) window.destroy()
    this.emit('quit', createEvent(), code)
    if (!this.endBrowser) process.exit(code)
    this.endBrowser().finally(() => process.exit(code))
  }
  private exiting = false

  /** Set while a browser runs: it writes down what its pages stored before it ends. */
  endBrowser?: () => Promise<void>

  windowClosed(): void {
    if (this.exiting || BrowserWindow.getAllWindows().length > 0) return
    if (this.quitting) this.endQuit()
    else if (!this.emit('window-all-closed')) this.quit()
  }

  private ownInstance(): SingleInstance {
    this.instance ??= new SingleInstance(this.getPath('userData'))
    return this.instance
  }

  private listening = false

  private listenForStarts(instance: SingleInstance): void {
    if (this.listening) return
    this.listening = true
    instance.onStart(({ argv, workingDirectory, additionalData }) =>
      this.emit('second-instance', createEvent(), argv, workingDirectory, additionalData),
    )
  }
}
