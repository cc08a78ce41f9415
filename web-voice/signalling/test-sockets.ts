import { vi } from 'vitest'

/** Stands in for the page's sockets. The test decides what becomes of each. */
export class TestSocket {
  /** In the order in which they were opened. */
  static all: TestSocket[] = []

  onopen = () => {}
  onmessage = (_: { data: ArrayBuffer }) => {}
  onerror = (_: Event) => {}
  onclose = (_: Event) => {}
  readonly sent: Uint8Array<ArrayBuffer>[] = []
  isClosed = false

  constructor(readonly url: string) {
    if (!url.startsWith('ws')) throw new SyntaxError(`No address: ${url}`)
    TestSocket.all.push(this)
  }

  static use() {
    TestSocket.all = []
    vi.stubGlobal('WebSocket', TestSocket)
  }

  send(frame: Uint8Array<ArrayBuffer>) {
    this.sent.push(frame)
  }

  close() {
    this.isClosed = true
  }

  receive(frame: Uint8Array<ArrayBuffer>) {
    this.onmessage({ data: frame.buffer })
  }

  /** Ends the connection, or the attempt to get one. */
  fail() {
    this.onerror(new Event('error'))
    this.end()
  }

  end() {
    this.onclose(new Event('close'))
  }
}
