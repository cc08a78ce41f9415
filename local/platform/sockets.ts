import type { IncomingMessage, Server } from 'node:http'
import type { Duplex } from 'node:stream'
import { type WebSocket, WebSocketServer } from 'ws'

export interface SocketMessage {
  type: string
  data?: unknown
}

/** Hears a message of one type; the data is whatever the client sent. */
type MessageListener = (uid: number, data: unknown) => void

interface SocketRules {
  origins: readonly string[]
  /** The account that a connection's token stands for. */
  userOf(token: string): number | undefined
  afterMessage(): void
}

/** Open connections by user: features push to them and hear what comes in. */
export class Sockets {
  #server = new WebSocketServer({ noServer: true })
  #connections = new Map<number, Set<WebSocket>>()
  #listeners = new Map<string, MessageListener>()

  constructor(private rules: SocketRules) {}

  /** Answers `/local/socket?token=…`. Browsers let any page connect, so the origin counts here. */
  attach(server: Server): void {
    server.on('upgrade', (request: IncomingMessage, socket: Duplex, head: Buffer) => {
      const [pathname, query] = request.url?.split('?') ?? []
      const { origin } = request.headers
      const uid = this.rules.userOf(new URLSearchParams(query).get('token') ?? '')
      if (pathname !== '/local/socket') return refuse(socket, '404 Not Found')
      if (origin && !this.rules.origins.includes(origin)) return refuse(socket, '403 Forbidden')
      if (uid === undefined) return refuse(socket, '401 Unauthorized')
      this.#server.handleUpgrade(request, socket, head, (connection) => this.#add(uid, connection))
    })
  }

  listen(type: string, listener: MessageListener): void {
    this.#listeners.set(type, listener)
  }

  /** Answers how many connections of the user the message went to. */
  push(uid: number, message: SocketMessage): number {
    const connections = [...(this.#connections.get(uid) ?? [])]
    const text = JSON.stringify(message)
    for (const connection of connections) connection.send(text)
    return connections.length
  }

  /** Ends the connections of one user, or all, as a broken network does. */
  cut(uid?: number): void {
    const cut = uid === undefined ? [...this.#connections.keys()] : [uid]
    for (const connection of cut.flatMap((each) => [...(this.#connections.get(each) ?? [])])) {
      connection.terminate()
    }
  }

  #add(uid: number, connection: WebSocket): void {
    const connections = this.#connections.get(uid) ?? new Set()
    this.#connections.set(uid, connections.add(connection))
    connection.on('close', () => {
      connections.delete(connection)
      if (connections.size === 0) this.#connections.delete(uid)
    })
    connection.on('error', () => connection.terminate())
    connection.on('message', (bytes) => {
      const message = readMessage(String(bytes))
      if (!message) return connection.close(1007, 'No message')
      this.#listeners.get(message.type)?.(uid, message.data)
      this.rules.afterMessage()
    })
  }
}

function readMessage(text: string): SocketMessage | undefined {
  try {
    const message = JSON.parse(text)
    return typeof message?.type === 'string' ? message : undefined
  } catch {
    return undefined
  }
}

function refuse(socket: Duplex, status: string): void {
  socket.end(`HTTP/1.1 ${status}\r\nConnection: close\r\n\r\n`)
}
