import type { Wire } from './wire'

/** What a page's preload sends to the host. */
export type PageMessage =
  | { kind: 'invoke'; id: number; channel: string; values: unknown[] }
  | { kind: 'send'; channel: string; values: unknown[] }
  | { kind: 'close' }
  | { kind: 'window'; event: 'focus' | 'blur' | 'change' | 'zoom' }
  | { kind: 'drag'; x: number; y: number }

/** What the host sends to a page's preload. */
export type HostMessage =
  | { kind: 'event'; channel: string; values: unknown[] }
  | { kind: 'answer'; id: number; value: unknown }
  | { kind: 'failure'; id: number; message: string }

export interface PageStart {
  argv: string[]
  env: Record<string, string>
  platform: string
  versions: Record<string, string>
  isMainFrame: boolean
  /** A person moves and leaves the real window; without a display only the host does. */
  hasDisplay: boolean
}

/** The key under which the host finds the page's receiver. */
export const RECEIVER = 'local.shell.receive'

/**
 * The preload's surroundings in a page: `electron` with its bridge and its channels. It runs as
 * source text in front of the page's own scripts, so it uses nothing but its arguments.
 */
export function runPreload(
  post: (text: string) => void,
  wire: Wire,
  start: PageStart,
  receiver: string,
  preload: (require: (name: string) => unknown, process: object) => void,
): void {
  type Listener = (event: object, ...values: unknown[]) => void
  const listeners = new Map<string, { listener: Listener; once: boolean }[]>()
  const calls = new Map<
    number,
    { resolve: (value: unknown) => void; reject: (error: Error) => void }
  >()
  let lastCall = 0

  // An order to the browser costs more than a message, so what one task says goes together.
  const unsent: string[] = []
  function tell(message: PageMessage): void {
    if (unsent.push(wire.encode(message)) > 1) return
    queueMicrotask(() => post(`[${unsent.splice(0).join()}]`))
  }

  function receive(text: string): void {
    const message = wire.decode(text) as HostMessage
    if (message.kind === 'event') {
      for (const entry of [...(listeners.get(message.channel) ?? [])]) {
        if (entry.once) ipcRenderer.off(message.channel, entry.listener)
        try {
          entry.listener({ sender: ipcRenderer, ports: [] }, ...message.values)
        } catch (error) {
          setTimeout(() => {
            throw error
          })
        }
      }
      return
    }
    const call = calls.get(message.id)
    calls.delete(message.id)
    if (message.kind === 'answer') call?.resolve(message.value)
    else call?.reject(new Error(message.message))
  }
  // Messages may come together, but each has a task of its own, as in Electron.
  const { port1, port2 } = new MessageChannel()
  port1.onmessage = ({ data }) => receive(data)
  const takeAll = (...texts: string[]) => {
    for (const text of texts) port2.postMessage(text)
  }
  Object.defineProperty(globalThis, Symbol.for(receiver), { value: takeAll })

  function listen(channel: string, listener: Listener, once: boolean) {
    listeners.set(channel, [...(listeners.get(channel) ?? []), { listener, once }])
    return ipcRenderer
  }

  const ipcRenderer = {
    invoke: (channel: string, ...values: unknown[]) =>
      new Promise((resolve, reject) => {
        const id = ++lastCall
        tell({ kind: 'invoke', id, channel, values })
        calls.set(id, { resolve, reject })
      }),
    send: (channel: string, ...values: unknown[]) => tell({ kind: 'send', channel, values }),
    on: (channel: string, listener: Listener) => listen(channel, listener, false),
    addListener: (channel: string, listener: Listener) => listen(channel, listener, false),
    once: (channel: string, listener: Listener) => listen(channel, listener, true),
    off(channel: string, listener: Listener) {
      const entries = listeners.get(channel) ?? []
      const index = entries.findLastIndex((entry) => entry.listener === listener)
      if (index >= 0) listeners.set(channel, entries.toSpliced(index, 1))
      return ipcRenderer
    },
    removeListener: (channel: string, listener: Listener) => ipcRenderer.off(channel, listener),
    removeAllListeners(channel?: string) {
      if (channel === undefined) listeners.clear()
      else listeners.delete(channel)
      return ipcRenderer
    },
  }

  /** What crosses the border: functions as new functions, everything else as a copy. */
  function cross(value: unknown, frozen: boolean): unknown {
    if (typeof value === 'function') {
      return (...values: unknown[]) => {
        try {
          return cross(value(...values.map((item) => cross(item, false))), false)
        } catch (error) {
          throw cross(error, false)
        }
      }
    }
    if (typeof value === 'symbol') return undefined
    if (typeof value !== 'object' || value === null) return value
    if (value instanceof Promise) {
      return value.then(
        (result) => cross(result, false),
        (error) => {
          throw cross(error, false)
        },
      )
    }
    if (value instanceof Error) return new Error(value.message)
    if (value instanceof Blob || value instanceof Node) return value
    if (Array.isArray(value)) {
      const copy = value.map((item) => cross(item, frozen))
      return frozen ? Object.freeze(copy) : copy
    }
    if (Object.prototype.toString.call(value) !== '[object Object]') return structuredClone(value)
    const copy = Object.fromEntries(
      Object.entries(value).map(([key, item]) => [key, cross(item, frozen)]),
    )
    return frozen ? Object.freeze(copy) : copy
  }

  const contextBridge = {
    exposeInMainWorld(key: string, api: unknown) {
      if (key in globalThis) {
        throw new Error(`Cannot bind an API on top of an existing property on the window object`)
      }
      Object.defineProperty(globalThis, key, { value: cross(api, true), enumerable: true })
    },
  }

  window.close = () => tell({ kind: 'close' })
  // The application refuses new windows, so the page gets none.
  const { open } = window
  window.open = (...values) => {
    open(...values)
    return null
  }
  if (start.hasDisplay) {
    addEventListener('focus', () => tell({ kind: 'window', event: 'focus' }))
    addEventListener('blur', () => tell({ kind: 'window', event: 'blur' }))
    const tellChange = () => tell({ kind: 'window', event: 'change' })
    addEventListener('resize', tellChange)
    document.addEventListener('visibilitychange', tellChange)
    // Nothing tells of a window that was only moved, but the pointer comes back to it.
    document.addEventListener('mouseenter', tellChange)
    // Closing is the application's decision: the host hears of it by this question.
    addEventListener('beforeunload', (event) => event.preventDefault())
    // A browser has keys that Electron doesn't: to reload, to go back, to search, to print.
    addEventListener('keydown', (event) => {
      const { key, altKey, ctrlKey } = event
      const isOfBrowser =
        /^F[357]$/.test(key) ||
        (ctrlKey && /^[fgprs]$/i.test(key)) ||
        (altKey && /^Arrow(Left|Right)$/.test(key))
      if (isOfBrowser) event.preventDefault()
    })
    // And a menu, which reloads and goes back as well.
    addEventListener('contextmenu', (event) => event.preventDefault())
    // The window has no frame to move it by: the page's drag regions do that.
    const isFrame = ({ button, target }: MouseEvent) =>
      button === 0 &&
      target instanceof Element &&
      getComputedStyle(target).getPropertyValue('-webkit-app-region') === 'drag'
    addEventListener('dblclick', (event) => {
      if (isFrame(event)) tell({ kind: 'window', event: 'zoom' })
    })
    addEventListener('pointerdown', (down) => {
      if (!isFrame(down)) return
      // A frame takes no keyboard from the page.
      down.preventDefault()
      const [left, top] = [down.screenX - screenX, down.screenY - screenY]
      const move = (event: PointerEvent) =>
        tell({ kind: 'drag', x: event.screenX - left, y: event.screenY - top })
      addEventListener('pointermove', move)
      addEventListener('pointerup', () => removeEventListener('pointermove', move), { once: true })
    })
  }

  const modules: Record<string, unknown> = { electron: { contextBridge, ipcRenderer } }
  preload(
    (name) => {
      if (name in modules) return modules[name]
      throw new Error(`module not found: ${name}`)
    },
    { ...start, contextIsolated: true, sandboxed: true, type: 'renderer' },
  )
}
