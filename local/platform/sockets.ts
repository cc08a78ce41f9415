import type { IncomingMessage, Server } from 'node:http'
import type { Duplex } from 'node:stream'
import { type WebSocket, WebSocketServer } from 'ws'

/** Those of one user, of one path, or all. */
type Lines = number | string

/** WebSocket connections of the application, a path for each kind. */
export class Sockets {
  #server = new WebSocketServer({ noServer: true })
  #takers = new Map<string, (connection: WebSocket) => void>()
  #open = new Map<WebSocket, { path: string; uid?: number }>()
  /** When the cut lines work again. */
  #outages = new Map<Lines, number>()

  constructor(private origins: readonly string[]) {}

  attach(server: Server): void {
    server.on('upgrade', (request: IncomingMessage, socket: Duplex, head: Buffer) => {
      const path = request.url ?? ''
      const take = this.#takers.get(path)
      if (!take) return refuse(socket, '404 Not Found')
      // Browsers let any page connect, and name its origin; the native engines have none.
      const { origin } = request.headers
      if (origin && !this.origins.includes(origin)) return refuse(socket, '403 Forbidden')
      if (this.#isCut('all') || this.#isCut(path)) return socket.destroy()
      this.#server.handleUpgrade(request, socket, head, (connection) => {
        this.#open.set(connection, { path })
        connection.on('close', () => this.#open.delete(connection))
        connection.on('error', () => connection.terminate())
        take(connection)
      })
    })
  }

  take(path: string, taker: (connection: WebSocket) => void): void {
    this.#takers.set(path, taker)
  }

  /** Says whose connection this is. Answers false, and ends it, while that user's lines are cut. */
  assign(connection: WebSocket, uid: number): boolean {
    const line = this.#open.get(connection)
    if (line) line.uid = uid
    if (!this.#isCut(uid)) return true
    connection.terminate()
    return false
  }

  /** Breaks connections as a broken network does, for so many seconds. */
  cut(lines: Lines, seconds = 0): void {
    if (lines === 'all') this.#outages.clear()
    this.#outages.set(lines, Date.now() + seconds * 1000)
    for (const [connection, { path, uid }] of this.#open) {
      if (lines === 'all' || lines === path || lines === uid) connection.terminate()
    }
  }

  #isCut(lines: Lines): boolean {
    return Date.now() < (this.#outages.get(lines) ?? 0)
  }
}

function refuse(socket: Duplex, status: string): void {
  socket.end(`HTTP/1.1 ${status}\r\nConnection: close\r\n\r\n`)
}
