/*
 * Follows the frames of one page through the events of the browser's DevTools protocol and runs
 * scripts in them. FrameTree subscribes to a session and turns its events into changes of
 * WebFrameMain objects, which it keeps by the browser's frame ids. A frame sends its orders
 * through the session it holds at that moment. When the browser gives a frame a process of its
 * own, a further session is attached, put into the existing frame object and followed like the
 * first. Both classes work on the context ids: the tree enters and leaves them, the frame
 * addresses its scripts and messages to them.
 */
import { EventEmitter } from 'node:events'
import type { Session } from './browser/devtools'
import { RECEIVER } from './page-runtime'
import { FRAME_WORLD } from './page-script'
import { fromBrowserAddress } from './protocol'

let lastNode = 0

/** One frame of a page. Its scripts run in the page's own world, as the page's scripts do. */
export class WebFrameMain extends EventEmitter<{ 'dom-ready': [] }> {
  readonly frameTreeNodeId = ++lastNode
  readonly routingId = this.frameTreeNodeId
  url = ''
  name = ''
  private context?: number
  /** The world of the preload in a frame. */
  preloadWorld?: number
  private waiting: ((context: number) => void)[] = []
  /** What the preload has yet to be told, while the browser carries something else there. */
  private unsent?: string[]
  private gone = false

  constructor(
    public session: Session,
    readonly parent: WebFrameMain | null,
  ) {
    super()
  }

  get top(): WebFrameMain {
    return this.parent ? this.parent.top : this
  }

  get origin(): string {
    return originOf(this.url)
  }

  get contextId(): number | undefined {
    return this.context
  }

  /** Where its preload runs, if it has one. */
  get preloadContext(): number | undefined {
    // The main frame's preload shares the page's own context, while that of a child frame has a
    // separate world, so the parent decides which id is meant.
    return this.parent ? this.preloadWorld : this.context
  }

  isDestroyed(): boolean {
    return this.gone
  }

  async executeJavaScript(code: string, userGesture = false): Promise<unknown> {
    // Between two documents there is no context. The script then waits until enterContext hands
    // over the next id, and runs in the new document.
    const contextId =
      this.context ?? (await new Promise<number>((resolve) => this.waiting.push(resolve)))
    const { result, exceptionDetails } = await this.session.send('Runtime.evaluate', {
      expression: code,
      contextId,
      userGesture,
      awaitPromise: true,
      returnByValue: true,
    })
    if (!exceptionDetails) return result.value
    throw new Error(
      exceptionDetails.exception?.description?.split('\n')[0] ?? exceptionDetails.text,
    )
  }

  /** Messages that come while the browser carries others go together, which costs it far less. */
  async tellPreload(text: string): Promise<void> {
    const executionContextId = this.preloadContext
    if (executionContextId === undefined) return
    // An array here means that another call is in the loop below. It will carry this text too, so
    // this call returns before the text has been sent.
    if (this.unsent) {
      this.unsent.push(text)
      return
    }
    const unsent = [text]
    // The local name tells the loop whether the queue is still its own. enterContext drops the
    // queue and a later call may start another, which the old loop must neither send nor clear.
    this.unsent = unsent
    while (this.unsent === unsent && unsent.length > 0) {
      // splice empties the array in place, so texts pushed during the wait form the next batch. If
      // A is on its way when B and C arrive, these two go in one call with two arguments.
      const order = this.session.send('Runtime.callFunctionOn', {
        functionDeclaration: `function (...texts) { globalThis[Symbol.for('${RECEIVER}')]?.(...texts) }`,
        arguments: unsent.splice(0).map((value) => ({ value })),
        executionContextId,
      })
      // The page may have gone meanwhile.
      await order.catch(() => {})
    }
    if (this.unsent === unsent) this.unsent = undefined
  }

  enterContext(context: number): void {
    this.context = context
    // It was meant for the last document.
    this.unsent = undefined
    for (const resolve of this.waiting.splice(0)) resolve(context)
  }

  leaveContext(context?: number): void {
    // The end of an old context may be told after the new one was entered. With 7 as the current
    // context, a notice for 5 changes nothing; a call without an id clears whatever is there.
    if (context === undefined || context === this.context) this.context = undefined
  }

  end(): void {
    this.gone = true
    this.context = undefined
  }
}

function originOf(url: string): string {
  const own = url.match(/^([a-z][a-z0-9+.-]*):\/\/([^/?#]*)/i)
  return own ? own[0] : 'null'
}

interface FrameEvents {
  created: [frame: WebFrameMain]
  session: [session: Session, url: string]
  navigated: [frame: WebFrameMain]
  'dom-ready': [frame: WebFrameMain]
  painted: []
}

/** Follows the frames of one page, those that the browser runs in processes of their own too. */
export class FrameTree extends EventEmitter<FrameEvents> {
  readonly main: WebFrameMain
  private readonly frames = new Map<string, WebFrameMain>()

  constructor(
    page: Session,
    mainFrameId: string,
    private readonly sessionOf: (id: string) => Session,
  ) {
    super()
    this.main = new WebFrameMain(page, null)
    this.frames.set(mainFrameId, this.main)
    this.follow(page)
  }

  get all(): WebFrameMain[] {
    return [...this.frames.values()]
  }

  /** The frame whose preload runs there. */
  withPreload(session: Session, contextId: number): WebFrameMain | undefined {
    return this.all.find((frame) => frame.session === session && frame.preloadContext === contextId)
  }

  isMain(frameId: string): boolean {
    return this.frames.get(frameId) === this.main
  }

  /** The origin of the frame's document. A frame without one yet is still its parent's. */
  originOf(frameId: string): string {
    let frame = this.frames.get(frameId) ?? null
    while (frame && !frame.url) frame = frame.parent
    return frame?.origin ?? 'null'
  }

  private follow(session: Session): void {
    session.on('Page.frameAttached', ({ frameId, parentFrameId }) => {
      const parent = this.frames.get(parentFrameId) ?? this.main
      const frame = new WebFrameMain(session, parent)
      this.frames.set(frameId, frame)
      this.emit('created', frame)
    })
    session.on('Page.frameDetached', ({ frameId, reason }) => {
      const frame = this.frames.get(frameId)
      // The frame goes on in another process, where it may have arrived already.
      if (reason === 'swap') {
        // If the new process has been attached already, the frame holds the new session, and its
        // context must survive this late notice from the old one.
        if (frame?.session === session) frame.leaveContext()
        return
      }
      frame?.end()
      this.frames.delete(frameId)
    })
    session.on('Page.frameNavigated', ({ frame: { id, url, name } }) => {
      const frame = this.frames.get(id)
      if (!frame) return
      frame.url = fromBrowserAddress(url)
      frame.name = name ?? ''
      this.emit('navigated', frame)
    })
    session.on('Page.navigatedWithinDocument', ({ frameId, url }) => {
      const frame = this.frames.get(frameId)
      if (frame) frame.url = fromBrowserAddress(url)
    })
    session.on('Page.lifecycleEvent', ({ frameId, name }) => {
      const frame = this.frames.get(frameId)
      if (!frame?.url) return
      if (name === 'DOMContentLoaded') {
        frame.emit('dom-ready')
        this.emit('dom-ready', frame)
      }
      if (name === 'firstPaint' && frame === this.main) this.emit('painted')
    })
    session.on('Runtime.executionContextCreated', ({ context }) => {
      const frame = this.frames.get(context.auxData?.frameId)
      if (context.auxData?.isDefault) frame?.enterContext(context.id)
      else if (frame && context.name === FRAME_WORLD) frame.preloadWorld = context.id
    })
    session.on('Runtime.executionContextDestroyed', ({ executionContextId }) => {
      for (const frame of this.frames.values()) {
        // Sessions of different processes may use the same number for a context, so the frames of
        // other sessions are left alone.
        if (frame.session === session) frame.leaveContext(executionContextId)
      }
    })
    session.on('Runtime.executionContextsCleared', () => {
      for (const frame of this.frames.values()) if (frame.session === session) frame.leaveContext()
    })
    session.on('Target.attachedToTarget', ({ sessionId, targetInfo }) => {
      const inner = this.sessionOf(sessionId)
      if (targetInfo.type === 'iframe') {
        // The target id of an iframe is its frame id, which is how the new session finds the frame
        // that exists already.
        const frame = this.frames.get(targetInfo.targetId)
        if (frame) frame.session = inner
        this.follow(inner)
        this.emit('session', inner, fromBrowserAddress(targetInfo.url))
      }
      // Targets start paused because of waitForDebuggerOnStart below. This comes after follow has
      // sent its orders, so an iframe's events are switched on before its scripts run; targets of
      // other types must be released as well.
      inner.tell('Runtime.runIfWaitingForDebugger')
    })
    // Sent after the handlers above are in place, since Runtime.enable at once reports the
    // contexts that exist already.
    session.tell('Page.enable')
    session.tell('Page.setLifecycleEventsEnabled', { enabled: true })
    session.tell('Runtime.enable')
    session.tell('Target.setAutoAttach', {
      autoAttach: true,
      waitForDebuggerOnStart: true,
      flatten: true,
    })
  }
}
