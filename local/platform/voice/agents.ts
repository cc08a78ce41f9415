import { randomUUID } from 'node:crypto'
import type { PbfReader, PbfWriter } from 'pbf'
import type { WebSocket } from 'ws'
import { decode, encode, textToBytes } from '#common/voice/signalling/codec'
import { decodeFrame, encodeFrame } from '#common/voice/signalling/frame'
import { NOTICES } from '#common/voice/signalling/methods'
import { type BaseInfo, type RpcMeta, RpcMetaType } from '#common/voice/signalling/schema.js'
import { type Envelope, Refusal } from '../envelope'
import type { Faults } from '../faults'
import type { Sockets } from '../sockets'
import { encodeNotice, type Notice, type NoticeName } from './notices'
import type { Stay, VoiceRooms } from './rooms'
import { agentPaths } from './schedule'

const { REQUEST, RESPONSE } = RpcMetaType
const MINUTE = 60_000
/** Longer than anybody stays without a line, and shorter than clients know what they have heard. */
const LATELY = 20_000
const NO_PERMISSION = 10021

/** One thing that clients ask of a server behind the agents. */
export interface Method<Question, Answer> {
  /** Ids of the servers that know it. */
  servers: readonly number[]
  read(reader: PbfReader): Question
  /** Reports have none: they get no answer. */
  write?(answer: Answer, writer: PbfWriter): void
  /** "cut" ends the lines on which the question came. */
  answer(question: Question, line: WebSocket): Answer | 'cut' | Promise<Answer>
}
type AnyMethod = Method<unknown, unknown>

interface Call {
  time: number
  from: BaseInfo | undefined
  answer: Promise<Uint8Array | 'cut' | undefined>
}

/**
 * The voice service's door. A client keeps a line to each of two agents and sends everything on
 * both, so that either may fail: a request is carried out once and answered on both, and what the
 * client is told goes out on both as well.
 */
export class SignalAgents {
  #methods = new Map<string, AnyMethod>()
  /** Those of the last minute, by the id that both copies of a request have. */
  #calls = new Map<string, Call>()
  #stays = new Map<WebSocket, Stay>()
  #told = new WeakMap<Stay, { time: number; frame: Uint8Array }[]>()

  constructor(
    private sockets: Sockets,
    private faults: Faults,
    private rooms: VoiceRooms,
  ) {}

  open(): void {
    for (const path of agentPaths) {
      this.sockets.take(path, (line) => this.#take(line))
    }
  }

  answer<Question, Answer>(name: string, method: Method<Question, Answer>): void {
    this.#methods.set(name, method as AnyMethod)
  }

  linesOf(stay: Stay): WebSocket[] {
    return [...this.#stays].flatMap(([line, each]) => (each === stay ? [line] : []))
  }

  tell<Name extends NoticeName>(stay: Stay, name: Name, notice: Notice<Name>): void {
    this.send(stay, name, encodeNotice(name, notice))
  }

  send(stay: Stay, name: NoticeName, notice: Uint8Array): void {
    const meta = { type: REQUEST, method: NOTICES[name], msg_id: randomUUID() }
    const frame = encodeFrame(meta, notice)
    for (const line of this.linesOf(stay)) line.send(frame)
    // Levels of a moment ago are no news.
    if (name === 'vd_event') return
    this.#told.set(stay, [...this.#toldLately(stay), { time: Date.now(), frame }])
  }

  /** Lines that have broken may have lost it. Clients drop what they hear again. */
  #toldLately(stay: Stay) {
    const since = Date.now() - LATELY
    return (this.#told.get(stay) ?? []).filter(({ time }) => time > since)
  }

  #take(line: WebSocket): void {
    line.on('message', (data: Buffer) => {
      const frame = decodeFrame(data)
      if (frame?.meta.type !== REQUEST) return
      const { sequence_id, method, msg_id } = frame.meta
      const call = this.#calls.get(msg_id) ?? this.#begin(frame.meta, frame.body, line)
      if (!call) return
      this.#assign(line, call.from)
      call.answer.then((body) => {
        if (body === 'cut') line.terminate()
        else if (body) line.send(encodeFrame({ type: RESPONSE, sequence_id, method, msg_id }, body))
      })
    })
    line.on('close', () => this.#release(line))
  }

  /** Whatever no client sends gets no answer. */
  #begin({ method: name, msg_id, receiver_id }: RpcMeta, body: Uint8Array, line: WebSocket) {
    const method = this.#methods.get(name)
    if (!method?.servers.includes(receiver_id) || !msg_id) return undefined
    let question: unknown
    try {
      question = decode(method.read, body)
    } catch {
      return undefined
    }
    const time = Date.now()
    for (const [id, call] of this.#calls) {
      if (call.time > time - MINUTE) break
      this.#calls.delete(id)
    }
    const answer = this.#carryOut(name, method, question, line)
    const call = { time, from: (question as { base_info?: BaseInfo }).base_info, answer }
    this.#calls.set(msg_id, call)
    return call
  }

  async #carryOut(name: string, method: AnyMethod, question: unknown, line: WebSocket) {
    const { delay, outcome } = this.faults.take(name)
    const write = method.write ?? (() => {})
    const refuse = (result: number, envelope: Envelope) => {
      const reason = JSON.stringify(envelope)
      return encode(write, { result, srv_resp: reason, error_msg: textToBytes(envelope.msg) })
    }
    let answer: Uint8Array | 'cut' | undefined
    try {
      if (outcome === undefined || outcome === 'cut') {
        const given = await method.answer(question, line)
        answer = outcome ?? (given === 'cut' ? given : encode(write, given))
      } else if ('envelope' in outcome) {
        answer = refuse(outcome.envelope.error, outcome.envelope)
      }
    } catch (error) {
      if (!(error instanceof Refusal)) process.stderr.write(`${(error as Error).stack}\n`)
      const refusal = error instanceof Refusal ? error : new Refusal(500, '服务异常')
      answer = refuse(NO_PERMISSION, refusal.envelope)
    }
    await delay?.()
    return method.write && answer
  }

  /** What is said of a visit goes to the lines on which its client last spoke of it. */
  #assign(line: WebSocket, from: BaseInfo | undefined): void {
    const stay = this.rooms.find(from)
    if (!stay || this.#stays.get(line) === stay) return
    this.#release(line)
    if (!this.sockets.assign(line, stay.info.user_id)) return
    this.#stays.set(line, stay)
    this.rooms.setReachable(stay, true)
    for (const { frame } of this.#toldLately(stay)) line.send(frame)
  }

  #release(line: WebSocket): void {
    const stay = this.#stays.get(line)
    this.#stays.delete(line)
    if (stay && this.linesOf(stay).length === 0) this.rooms.setReachable(stay, false)
  }
}
