import { ZvrtcLogger } from '../logger'

export interface SocketPairEvents {
  message: (event: MessageEvent<ArrayBuffer>) => void
  /** The first socket is open. */
  open: () => void
  /** A socket is open again. */
  reopen: () => void
  /** No connection comes about, and none is tried any more. */
  error: (event: Event) => void
  /** The connection is lost for good. */
  closed: (reason: string) => void
  /** Tells which address socket 1 is connected to, by its place in the list. */
  signalagent1_success_idx: (index: number) => void
  signalagent2_success_idx: (index: number) => void
}

class Signal {
  client: WebSocket | undefined
  can_send = false
  /** Since the socket last moved to an address that nobody had tried. */
  reconnect_count = 0
  url_list_index = 0
  first_init = true

  constructor(readonly number: 1 | 2) {}

  /** As logs call it. */
  get name() {
    return `sinalagent${this.number}`
  }

  /** Whether nothing more is to be expected of it. */
  isBeyond(limit: number) {
    return !this.client || this.reconnect_count > limit
  }
}

const MAX_RECONNECT = 10
const MAX_INIT_RECONNECT = 3
const RECONNECT_DELAY = 2000

/**
 * Two connections to different signal agents, so that nobody notices when one of them fails. Each
 * address is tried once, in the order of the list; then every socket keeps to one of its own.
 */
export class WebSocketImpl {
  readonly #callbacks: Partial<SocketPairEvents> = {}
  readonly #signals = [new Signal(1), new Signal(2)] as const
  #url_list_index = 0
  #init_success_called = false
  #init_failed = false
  /** Whether a socket is, or was, open although the connection as a whole counts as failed. */
  #outlives_failure = false
  #is_close = false

  constructor(private readonly url_list: readonly string[]) {}

  addEventListener<Name extends keyof SocketPairEvents>(
    name: Name,
    callback: SocketPairEvents[Name],
  ): void {
    this.#callbacks[name] = callback
  }

  connect(): void {
    for (const signal of this.#signals) if (this.#hasUntriedUrl()) this.#openNext(signal)
  }

  /** Sends a frame on each socket or, if one is enough, on the first that is open. */
  send(frame1: Uint8Array<ArrayBuffer>, frame2: Uint8Array<ArrayBuffer>, isToBoth: boolean): void {
    const [signal1, signal2] = this.#signals
    if (signal1.can_send) signal1.client?.send(frame1)
    if (signal2.can_send && (isToBoth || !signal1.can_send)) signal2.client?.send(frame2)
  }

  close(): void {
    this.#is_close = true
    for (const { client } of this.#signals) client?.close()
  }

  #hasUntriedUrl = () => this.#url_list_index < this.url_list.length

  #openNext(signal: Signal) {
    const index = this.#url_list_index++
    ZvrtcLogger.log('connect sinalagent index : ', index)
    this.#open(signal, index)
  }

  #open(signal: Signal, index: number) {
    signal.url_list_index = index
    let client: WebSocket
    try {
      client = new WebSocket(this.url_list[index] ?? '')
    } catch {
      // What the schedule gave is no address: the same as one where nobody answers.
      setTimeout(() => {
        this.#onError(signal, new Event('error'))
        this.#onClose(signal, new Event('close'))
      })
      return
    }
    client.binaryType = 'arraybuffer'
    client.onopen = () => this.#onOpen(signal)
    client.onmessage = (event) => {
      signal.first_init = false
      this.#callbacks.message?.(event)
    }
    client.onerror = (event) => this.#onError(signal, event)
    client.onclose = (event) => this.#onClose(signal, event)
    signal.client = client
  }

  #onOpen(signal: Signal) {
    signal.can_send = true
    this.#outlives_failure = this.#init_failed
    const event = `signalagent${signal.number}_success_idx` as const
    ZvrtcLogger.log(`${event}_cb, index : `, signal.url_list_index)
    this.#callbacks[event]?.(signal.url_list_index)
    if (!signal.first_init) {
      this.#callbacks.reopen?.()
      return
    }
    ZvrtcLogger.log(`${signal.name} connect success`)
    signal.first_init = false
    if (this.#init_success_called) return
    this.#init_success_called = true
    this.#callbacks.open?.()
  }

  #onError(signal: Signal, event: Event) {
    signal.can_send = false
    if (signal.reconnect_count <= MAX_INIT_RECONNECT) {
      ZvrtcLogger.log(`${signal.name} IO error : `, event)
      return
    }
    const isFirst = signal.number === 1
    ZvrtcLogger.log(`${signal.name} ${isFirst ? 'init ' : ''}failed too many times`)
    signal.first_init = false
    const other = this.#otherThan(signal)
    if (!other.isBeyond(MAX_INIT_RECONNECT)) return
    if (isFirst) ZvrtcLogger.log('sinalagent init failed')
    this.#init_failed = true
    this.#outlives_failure ||= other.can_send
    this.#callbacks.error?.(event)
  }

  #onClose(signal: Signal, event: Event) {
    ZvrtcLogger.log(`signal${signal.number} on_ws_close : `, event)
    signal.can_send = false
    if (this.#is_close) return
    if (this.#init_failed) this.#endAfterFailure(signal)
    else if (this.#hasUntriedUrl()) this.#reconnect(signal)
    else setTimeout(() => this.#isEnded() || this.#reconnect(signal), RECONNECT_DELAY)
  }

  #isEnded = () => this.#is_close || this.#init_failed

  /** What was told of as failed may have gone on with one socket. Now that one is gone, too. */
  #endAfterFailure(signal: Signal) {
    if (!this.#outlives_failure || this.#otherThan(signal).can_send) return
    this.#outlives_failure = false
    this.#callbacks.closed?.('websock closed')
  }

  #reconnect(signal: Signal) {
    const name = signal.number === 1 ? 'reconnecting' : 'reconnecting2'
    ZvrtcLogger.log(name)
    signal.reconnect_count++
    if (signal.reconnect_count > MAX_RECONNECT) {
      ZvrtcLogger.log(`${name} max reconnect(${MAX_RECONNECT})`)
      signal.client?.close()
      signal.client = undefined
      const isLost = this.#otherThan(signal).isBeyond(MAX_RECONNECT)
      if (isLost) this.#callbacks.closed?.('websock closed')
    } else if (this.#hasUntriedUrl()) {
      signal.reconnect_count = 0
      this.#openNext(signal)
    } else {
      const index = signal.number - 1
      ZvrtcLogger.log(`connect sinalagent index ${index}`)
      this.#open(signal, index)
    }
  }

  #otherThan = (signal: Signal) => this.#signals[signal.number === 1 ? 1 : 0]
}
