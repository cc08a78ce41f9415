import type { Readable, Writable } from 'node:stream'
import type { ProtocolMapping } from 'devtools-protocol/types/protocol-mapping.js'
import { throwLater } from '../event'

type Commands = ProtocolMapping.Commands
type Events = ProtocolMapping.Events
type Parameters<Method extends keyof Commands> = Commands[Method]['paramsType'][0]

interface Message {
  id?: number
  sessionId?: string
  method?: string
  params?: unknown
  result?: unknown
  error?: { message: string }
}

type Listener = (params: unknown) => void

/** One conversation of the browser: with the browser itself, a page or a frame. */
export class Session {
  private readonly listeners = new Map<string, Set<Listener>>()
  /** Completes when the page or frame is gone, by whatever means. */
  readonly ended: Promise<void>
  end = () => {}

  constructor(
    private readonly connection: DevTools,
    readonly id?: string,
  ) {
    this.ended = new Promise((resolve) => {
      this.end = resolve
    })
  }

  send<Method extends keyof Commands>(
    method: Method,
    params?: Parameters<Method>,
  ): Promise<Commands[Method]['returnType']> {
    return this.connection.send(method, params, this.id)
  }

  /** For commands whose failure means no more than that the page has gone meanwhile. */
  tell<Method extends keyof Commands>(method: Method, params?: Parameters<Method>): void {
    this.send(method, params).catch(() => {})
  }

  on<Event extends keyof Events>(event: Event, listener: (params: Events[Event][0]) => void) {
    let listeners = this.listeners.get(event)
    if (!listeners) {
      listeners = new Set()
      this.listeners.set(event, listeners)
    }
    listeners.add(listener as Listener)
    return () => listeners.delete(listener as Listener)
  }

  receive(event: string, params: unknown): void {
    for (const listener of this.listeners.get(event) ?? []) {
      try {
        listener(params)
      } catch (error) {
        throwLater(error)
      }
    }
  }
}

interface Call {
  sessionId?: string
  resolve: (result: unknown) => void
  reject: (error: Error) => void
}

/** The browser's DevTools protocol over its pipe: JSON texts, each ended by a zero byte. */
export class DevTools {
  readonly browser = new Session(this)
  private readonly sessions = new Map<string, Session>()
  private readonly waiting = new Map<number, Call>()
  private lastId = 0
  private closed = false

  constructor(
    private readonly output: Writable,
    input: Readable,
  ) {
    let parts: Buffer[] = []
    input.on('data', (chunk: Buffer) => {
      let start = 0
      for (let end = chunk.indexOf(0); end >= 0; end = chunk.indexOf(0, start)) {
        parts.push(chunk.subarray(start, end))
        const text = Buffer.concat(parts).toString()
        parts = []
        start = end + 1
        this.receive(JSON.parse(text))
      }
      if (start < chunk.length) parts.push(chunk.subarray(start))
    })
    input.on('close', () => this.close())
    // The browser may be gone before its last orders are written.
    output.on('error', () => this.close())
  }

  session(id: string): Session {
    let session = this.sessions.get(id)
    if (!session) {
      session = new Session(this, id)
      this.sessions.set(id, session)
    }
    return session
  }

  private endSession(id: string): void {
    this.sessions.get(id)?.end()
    this.sessions.delete(id)
    this.rejectCalls('The page has gone', (call) => call.sessionId === id)
  }

  send<Method extends keyof Commands>(
    method: Method,
    params: Parameters<Method> | undefined,
    sessionId?: string,
  ): Promise<Commands[Method]['returnType']> {
    return new Promise((resolve, reject) => {
      if (this.closed) return reject(new Error('The browser has ended'))
      const id = ++this.lastId
      this.waiting.set(id, { sessionId, resolve: resolve as Call['resolve'], reject })
      this.output.write(`${JSON.stringify({ id, method, params, sessionId })}\0`)
    })
  }

  private receive(message: Message): void {
    if (message.id === undefined) {
      const session = message.sessionId ? this.sessions.get(message.sessionId) : this.browser
      if (message.method) session?.receive(message.method, message.params)
      if (message.method === 'Target.detachedFromTarget') {
        this.endSession((message.params as { sessionId: string }).sessionId)
      }
      return
    }
    const call = this.waiting.get(message.id)
    this.waiting.delete(message.id)
    if (message.error) call?.reject(new Error(message.error.message))
    else call?.resolve(message.result)
  }

  private close(): void {
    this.closed = true
    this.rejectCalls('The browser has ended', () => true)
  }

  private rejectCalls(reason: string, isMeant: (call: Call) => boolean): void {
    for (const [id, call] of this.waiting) {
      if (!isMeant(call)) continue
      this.waiting.delete(id)
      call.reject(new Error(reason))
    }
  }
}
