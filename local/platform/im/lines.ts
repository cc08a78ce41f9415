import { randomUUID } from 'node:crypto'
import { chunk } from 'es-toolkit'
import type { WebSocket } from 'ws'
import {
  type ChatEvent,
  IM_PATH,
  type PlatformFrame,
  type RequestFrame,
  type SignInEnd,
  WEB_IM_PATH,
} from '#common/im/protocol'
import { Refusal } from '../envelope'
import type { Outcome } from '../faults'
import type { Platform } from '../hosts'
import { rightsIn } from '../rights'
import type { State } from '../state'
import type { ChatEntry } from './chat'
import { groupIdOf, groupOfTopic } from './ids'
import { type ImPath, pathOf } from './paths'
import { answerRequests } from './requests'
import { checkSignIn } from './sign-in'
import { viewEvent } from './views'

/** Missed events travel in portions, between which the client gets to other things. */
const PORTION = 200

const SERVICE_FAILED = '服务异常'

/** The connections of signed-in clients on one path, one for each user. */
export class ChatLines {
  #connections = new Map<number, WebSocket>()
  /** What has happened since the last turn of this process, which travels together. */
  #news = new Map<WebSocket, ChatEvent[]>()
  #answerOf: ReturnType<typeof answerRequests>

  constructor(
    private path: ImPath,
    private platform: Platform,
  ) {
    this.#answerOf = answerRequests(platform, path)
  }

  open(): void {
    this.platform.chat.listen((entry) => this.#tell(entry))
    const address = this.path === 'web' ? WEB_IM_PATH : IM_PATH
    this.platform.sockets.take(address, (connection) => this.#take(connection))
  }

  #take(connection: WebSocket): void {
    let uid: number | undefined
    connection.on('message', (text) => {
      const frame = parseFrame(String(text))
      if (!frame) connection.close(1007, 'No request')
      else if (frame.name === 'signIn') uid = this.#signIn(connection, frame)
      // An engine may not have heard yet that its sign-in has ended.
      else if (this.#isOpen(uid, connection)) this.#answer(uid, connection, frame)
      this.platform.saveSoon()
    })
    connection.on('close', () => {
      if (!this.#isOpen(uid, connection)) return
      this.#connections.delete(uid)
      if (this.path === 'native') this.platform.chat.presence.delete(uid)
    })
  }

  #isOpen(uid: number | undefined, connection: WebSocket): uid is number {
    return uid !== undefined && this.#connections.get(uid) === connection
  }

  /** Answers who it is now; nobody where the sign-in isn't valid. */
  #signIn(connection: WebSocket, { id, value }: RequestFrame): number | undefined {
    const { chat, sockets, state } = this.platform
    const user = checkSignIn(this.platform, this.path, value)
    if (typeof user === 'string') return end(connection, user)
    const { uid, session, life, signInId = randomUUID() } = user
    const position = Math.min(user.position ?? chat.position, chat.position)
    if (!sockets.assign(connection, uid)) return undefined

    const earlier = this.#connections.get(uid)
    if (earlier) end(earlier, 'kicked')
    state.chatSignIns[this.path][uid] = { id: signInId, session }
    this.#connections.set(uid, connection)
    if (life) chat.hearLife(uid, life)
    send(connection, { id, position, value: { signInId } })
    this.#catchUp(connection, uid, position)
    return uid
  }

  #catchUp(connection: WebSocket, uid: number, start: number): void {
    const missed = this.platform.chat
      .entriesSince(start)
      .filter(({ entry }) => this.#concerns(entry, uid))
    for (const portion of chunk(missed, PORTION)) {
      const last = portion.at(-1)
      send(connection, {
        events: portion.flatMap(({ entry }) => viewEvent(this.platform, entry) ?? []),
        position: last?.position ?? start,
        isLast: last === missed.at(-1),
      })
    }
  }

  async #answer(
    uid: number,
    connection: WebSocket,
    { id, name, value }: RequestFrame,
  ): Promise<void> {
    const { chat, faults } = this.platform
    const { delay, outcome } = faults.take(`${IM_PATH}/${name}`)
    // Even the shortest wait would let later requests overtake.
    if (delay) await delay()
    try {
      if (outcome && outcome !== 'cut') throw refusalOf(outcome)
      const answer = this.#answerOf(uid, name, value)
      if (outcome === 'cut') connection.terminate()
      else {
        // An answer tells how far the client has heard.
        this.#tellNews(connection)
        send(connection, { id, value: answer, position: chat.position })
      }
    } catch (error) {
      const refusal = error instanceof Refusal ? error : new Refusal(500, SERVICE_FAILED)
      if (refusal !== error) process.stderr.write(`${(error as Error).stack}\n`)
      send(connection, { id, refusal: { code: refusal.error, text: refusal.message } })
    }
  }

  #tell(entry: ChatEntry): void {
    const event = viewEvent(this.platform, entry)
    if (!event) return
    for (const [uid, connection] of this.#connections) {
      if (!this.#concerns(entry, uid)) continue
      const news = this.#news.get(connection)
      if (news) news.push(event)
      else {
        this.#news.set(connection, [event])
        setImmediate(() => this.#tellNews(connection))
      }
    }
  }

  #tellNews(connection: WebSocket): void {
    const events = this.#news.get(connection)
    if (!events) return
    this.#news.delete(connection)
    send(connection, { events, position: this.platform.chat.position, isLast: true })
  }

  #concerns(entry: ChatEntry, uid: number): boolean {
    const { to, time, causedBy } = entry
    const { chat, state } = this.platform
    if (pathOf(state, to) !== this.path) return false
    if (causedBy && causedBy === state.chatSignIns[this.path][uid]?.id) return false
    if (to === 'all') return true
    if ('uid' in to) return to.uid === uid
    if (!mayHear(state, entry, uid)) return false
    const member = state.members[to.firstChannelId]?.[uid]
    if (member) return member.joinedAt <= time
    return groupOfTopic(chat.openTopics.get(uid) ?? '') === groupIdOf(to.firstChannelId)
  }
}

/** What happens in a sub-channel is for those who may view it, as long as it exists. */
function mayHear(state: State, entry: ChatEntry, uid: number): boolean {
  const { subChannelId } =
    'message' in entry ? entry.message : 'changed' in entry ? entry.changed : entry
  if (subChannelId === undefined) return true
  const subChannel = state.subChannels[subChannelId]
  return subChannel !== undefined && rightsIn(state, uid, subChannel).mayView
}

/** Nothing for what no engine sends. */
function parseFrame(text: string): RequestFrame | undefined {
  try {
    const frame = JSON.parse(text)
    return typeof frame?.id === 'number' && typeof frame.name === 'string' ? frame : undefined
  } catch {
    return undefined
  }
}

const refusalOf = (outcome: Exclude<Outcome, 'cut'>) =>
  'envelope' in outcome
    ? new Refusal(outcome.envelope.error, outcome.envelope.msg)
    : new Refusal(outcome.status, SERVICE_FAILED)

function send(connection: WebSocket, frame: PlatformFrame): void {
  connection.send(JSON.stringify(frame))
}

function end(connection: WebSocket, ended: SignInEnd): undefined {
  send(connection, { ended })
  connection.close()
}
