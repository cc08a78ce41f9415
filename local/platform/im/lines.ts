import { randomUUID } from 'node:crypto'
import { setTimeout as wait } from 'node:timers/promises'
import { chunk } from 'es-toolkit'
import type { WebSocket } from 'ws'
import { Refusal } from '../envelope'
import type { Outcome } from '../faults'
import type { Platform } from '../hosts'
import { userOfToken } from '../sessions'
import type { State } from '../state'
import type { ChatEntry } from './chat'
import {
  IM_PATH,
  type PlatformFrame,
  type RequestFrame,
  type RequestValue,
  type SignInEnd,
} from './protocol'
import { readRequest } from './request-values'
import { answerRequests } from './requests'
import { viewEvent } from './views'

/** Missed events travel in portions, between which both ends get to other things. */
const PORTION = 200

const SERVICE_FAILED = '服务异常'

type Question = Exclude<RequestFrame, { name: 'signIn' }>

/** The connections of signed-in engines, one for each user. */
export class ChatLines {
  #connections = new Map<number, WebSocket>()
  #answers: ReturnType<typeof answerRequests>

  constructor(private platform: Platform) {
    this.#answers = answerRequests(platform)
  }

  open(): void {
    this.platform.chat.listen((entry) => this.#tell(entry))
    this.platform.sockets.take(IM_PATH, (connection) => this.#take(connection))
  }

  #take(connection: WebSocket): void {
    let uid: number | undefined
    connection.on('message', (text) => {
      const request = readRequest(String(text))
      if (!request) return connection.close(1007, 'No request')
      if (request.name === 'signIn') {
        uid = this.#signIn(connection, request.id, request.value)
        return
      }
      // An engine may not have heard yet that its sign-in has ended.
      if (this.#isOpen(uid, connection)) this.#answer(uid, connection, request)
    })
    connection.on('close', () => {
      if (!this.#isOpen(uid, connection)) return
      this.#connections.delete(uid)
      this.platform.chat.presence.delete(uid)
    })
  }

  #isOpen(uid: number | undefined, connection: WebSocket): uid is number {
    return uid !== undefined && this.#connections.get(uid) === connection
  }

  /** Answers who it is now; nobody where the sign-in isn't valid. */
  #signIn(
    connection: WebSocket,
    requestId: number,
    { hashId, token, resume }: RequestValue<'signIn'>,
  ): number | undefined {
    const { chat, sockets, state } = this.platform
    const uid = userOfToken(state, token)
    if (uid === undefined || state.accounts[uid]?.hashUid !== hashId) {
      return end(connection, 'expired')
    }
    if (resume && resume.signInId !== state.chatSignIns[uid]) return end(connection, 'kicked')
    if (!sockets.assign(connection, uid)) return undefined

    const earlier = this.#connections.get(uid)
    if (earlier) end(earlier, 'kicked')
    const signInId = resume?.signInId ?? randomUUID()
    state.chatSignIns[uid] = signInId
    this.#connections.set(uid, connection)
    const position = resume?.position ?? chat.position
    send(connection, { id: requestId, position, value: { signInId } })
    this.#catchUp(connection, uid, position)
    return uid
  }

  #catchUp(connection: WebSocket, uid: number, start: number): void {
    const { chat, state } = this.platform
    const missed = chat.entriesSince(start).filter(({ entry }) => concerns(entry, uid, state))
    for (const portion of chunk(missed, PORTION)) {
      const last = portion.at(-1)
      send(connection, {
        events: portion.flatMap(({ entry }) => viewEvent(this.platform, entry) ?? []),
        position: last?.position ?? start,
        isLast: last === missed.at(-1),
      })
    }
  }

  async #answer(uid: number, connection: WebSocket, request: Question): Promise<void> {
    const { chat, faults } = this.platform
    const { id, name, value } = request
    const { delay, outcome } = faults.take(`${IM_PATH}/${name}`)
    // Even the shortest wait would let later requests overtake.
    if (delay) await wait(delay)
    try {
      if (outcome && outcome !== 'cut') throw refusalOf(outcome)
      const answer = this.#answers[name] as (uid: number, value: unknown) => unknown
      const answered = { id, value: answer(uid, value), position: chat.position }
      if (outcome === 'cut') connection.terminate()
      else send(connection, answered)
    } catch (error) {
      if (!(error instanceof Refusal)) process.stderr.write(`${(error as Error).stack}\n`)
      const { error: code, message } =
        error instanceof Refusal ? error : new Refusal(500, SERVICE_FAILED)
      send(connection, { id, refusal: { code, text: message } })
    }
  }

  #tell(entry: ChatEntry): void {
    const { chat, state } = this.platform
    const event = viewEvent(this.platform, entry)
    if (!event) return
    for (const [uid, connection] of this.#connections) {
      if (concerns(entry, uid, state)) {
        send(connection, { events: [event], position: chat.position, isLast: true })
      }
    }
  }
}

function concerns({ to, time, causedBy }: ChatEntry, uid: number, { members }: State): boolean {
  if (causedBy === uid) return false
  if (to === 'all') return true
  if ('uid' in to) return to.uid === uid
  const member = members[to.firstChannelId]?.[uid]
  return member !== undefined && member.joinedAt <= time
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
