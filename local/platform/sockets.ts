import type { IncomingMessage, Server } from 'node:http'
import type { Duplex } from 'node:stream'
import { type WebSocket, WebSocketServer } from 'ws'

/** WebSocket connections of the application, a path for each kind. */
export class Sockets {
  #server = new WebSocketServer({ noServer: true })
  #takers = new Map<string, (connection: WebSocket) => void>()
  #owners = new Map<WebSocket, number | undefined>()
  /** When the cut lines work again, by user; without a user, those of everybody. */
  #outages = new Map<number | undefined, number>()

  constructor(
    private origins: readonly string[],
    private afterMessage: () => void,
  ) {}

  attach(server: Server): void {
    server.on('upgrade', (request: IncomingMessage, socket: Duplex, head: Buffer) => {
      const take = this.#takers.get(request.url ?? '')
      if (!take) return refuse(socket, '404 Not Found')
      // Browsers let any page connect, and name its origin; the native engines have none.
      const { origin } = request.headers
      if (origin && !this.origins.includes(origin)) return refuse(socket, '403 Forbidden')
      if (this.#isCut(undefined)) return socket.destroy()
      this.#server.handleUpgrade(request, socket, head, (connection) => {
        this.#owners.set(connection, undefined)
        connection.on('close', () => this.#owners.delete(connection))
        connection.on('error', () => connection.terminate())
        take(connection)
        connection.on('message', this.afterMessage)
      })
    })
  }

  take(path: string, taker: (connection: WebSocket) => void): void {
    this.#takers.set(path, taker)
  }

  /** Says whose connection this is. Answers false, and ends it, while that user's lines are cut. */
  assign(connection: WebSocket, uid: number): boolean {
    this.#owners.set(connection, uid)
    if (!this.#isCut(uid)) return true
    connection.terminate()
    return false
  }

  /** Breaks the connections of one user, or all, as a broken network does, for so many seconds. */
  cut(uid?: number, seconds = 0): void {
    if (uid === undefined) this.#outages.clear()
    this.#outages.set(uid, Date.now() + seconds * 1000)
    for (const [connection, owner] of this.#owners) {
      if (uid === undefined || owner === uid) connection.terminate()
    }
  }

  #isCut(uid: number | undefined): boolean {
    return Date.now() < (this.#outages.get(uid) ?? 0)
  }
}

function refuse(socket: Duplex, status: string): void {
  socket.end(`HTTP/1.1 ${status}\r\nConnection: close\r\n\r\n`)
}
