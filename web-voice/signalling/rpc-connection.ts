import type { DeepPartial, PbfReader, PbfWriter } from 'pbf'
import { decode } from '#common/voice/signalling/codec'
import { decodeFrame, encodeFrame } from '#common/voice/signalling/frame'
import { METHODS, NOTICES } from '#common/voice/signalling/methods'
import { type RpcMeta, RpcMetaType } from '#common/voice/signalling/schema.js'
import { ZvrtcLogger } from '../logger'
import { WebSocketImpl } from './socket-pair'

export type Write<Message> = (message: Message, writer: PbfWriter) => void
export type Read<Message> = (reader: PbfReader) => Message

/** Gets an answer without any field, and true, where none has come in time. */
export type AnswerCallback<Answer> = (answer: Answer, isTimeout: boolean) => void

export interface ConnectionCallbacks {
  /** The first socket is open. */
  open: () => void
  /** There is no connection, and none is tried any more. */
  failed: (event?: Event) => void
  /** A socket is open again. */
  reopen: () => void
  /** The connection is lost for good. */
  closed: (reason: string) => void
}

interface Address {
  method: string
  receiver_id: number
  send_type: number
}

interface PendingRequest {
  method_name: string
  /** In whole seconds, like all times here. */
  create_time: number
  read: Read<unknown>
  cb?(answer: unknown, isTimeout: boolean): void
}

interface NoticeHandler {
  read: Read<unknown>
  cb(notice: unknown): void
}

const TIME_OUT = 3
const SWEEP_INTERVAL = 2000
/** How long the second copy of what has been dealt with may take. */
const MEMORY = 60

/** What still matters to whoever is leaving. */
const LAST_METHODS: readonly string[] = [
  METHODS.leave_channel,
  METHODS.unpublish_stream,
  METHODS.unsubscribe_stream,
]

/** They come too often for a console. */
const QUIET_METHODS: readonly string[] = [
  METHODS.mute,
  METHODS.unmute,
  METHODS.broadcast,
  METHODS.user_keepalive,
  METHODS.report_link_log,
  METHODS.report_sdk_data,
  METHODS.report_link_key_event,
]

const seconds = () => Math.floor(Date.now() / 1000)

/**
 * Carries requests, answers and notices. Everything travels on both sockets of a pair; of two copies
 * the first counts.
 */
export class RpcConnection {
  #squence = 98765
  #user_id: number | string = ''
  #attach_info: Uint8Array | undefined
  #ws_client: WebSocketImpl | undefined
  #check_timeout_timer: ReturnType<typeof setInterval> | undefined
  #is_read_close = false
  readonly #signalagent_success_ids = [-1, -1]
  readonly #request_response_map = new Map<string, PendingRequest>()
  /** When a request was sent: what bears its id is an answer. */
  readonly #request_response_generator_map = new Map<string, number>()
  /** When a notice came. */
  readonly #notify_map = new Map<string, number>()
  readonly #notify = new Map<string, NoticeHandler>()

  /** Whether its user is leaving. */
  get is_read_close(): boolean {
    return this.#is_read_close
  }

  init(
    user_id: number | string,
    url_list: readonly string[],
    callbacks: ConnectionCallbacks,
  ): void {
    ZvrtcLogger.log('websock client start init')
    this.#user_id = user_id
    if (url_list.length === 0) {
      ZvrtcLogger.log('url list is null')
      callbacks.failed()
      return
    }
    const pair = new WebSocketImpl(url_list)
    pair.addEventListener('message', ({ data }) => this.#onMessage(data))
    pair.addEventListener('open', () => {
      ZvrtcLogger.log('websock init success')
      callbacks.open()
    })
    pair.addEventListener('reopen', () => {
      ZvrtcLogger.log('websock reopen success')
      callbacks.reopen()
    })
    pair.addEventListener('error', (event) => {
      ZvrtcLogger.log('on ws error : ', event)
      callbacks.failed(event)
    })
    pair.addEventListener('closed', (reason) => {
      ZvrtcLogger.log('on_closed : ', reason)
      callbacks.closed(reason)
    })
    for (const place of [0, 1] as const) {
      pair.addEventListener(`signalagent${place === 0 ? 1 : 2}_success_idx`, (index) => {
        this.#signalagent_success_ids[place] = index
      })
    }
    this.#ws_client = pair
    pair.connect()
    clearInterval(this.#check_timeout_timer)
    this.#check_timeout_timer = setInterval(() => this.#checkTimeout(), SWEEP_INTERVAL)
  }

  /** Takes the `AttachInfo` that every later frame carries. */
  init_attach_info(bytes: Uint8Array): void {
    this.#attach_info = bytes
  }

  /** The places, in the list of addresses, of the signal agents in use. */
  get_signalagent_ids(): number[] {
    return this.#signalagent_success_ids.filter((id) => id !== -1)
  }

  /** From now on only the answers that belong to leaving are heard. */
  set_read_close(): void {
    this.#is_read_close = true
  }

  close(): void {
    ZvrtcLogger.log('in close')
    clearInterval(this.#check_timeout_timer)
    this.#request_response_map.clear()
    this.#request_response_generator_map.clear()
    this.#notify_map.clear()
    this.#ws_client?.close()
    this.#ws_client = undefined
  }

  /** Sends a message that somebody answers. */
  protected ask<Answer>(
    address: Address,
    body: Uint8Array,
    read: Read<Answer>,
    cb: AnswerCallback<Answer> | undefined,
  ): void {
    const msg_id = this.send_message(address, body, true)
    const create_time = seconds()
    const pending = { method_name: address.method, create_time, read, cb }
    this.#request_response_map.set(msg_id, pending)
    this.#request_response_generator_map.set(msg_id, create_time)
  }

  /** Gives the id under which an answer comes. Without an open socket nothing is sent. */
  protected send_message(address: Address, body: Uint8Array, isToBoth: boolean): string {
    const { method } = address
    if (!QUIET_METHODS.includes(method)) {
      ZvrtcLogger.log(`in ${method.slice(method.lastIndexOf('.') + 1)}`)
    }
    const counter = this.#squence++
    const msg_id = `${this.#user_id}_${this.#squence}_${address.receiver_id}_${Date.now()}`
    const common: DeepPartial<RpcMeta> = {
      ...address,
      type: RpcMetaType.REQUEST,
      client_type: 'web',
      client_ver: 'webversion-beta-v1',
      msg_id,
      ...(this.#attach_info && { attach_info: this.#attach_info }),
    }
    const frame1 = encodeFrame({ ...common, sequence_id: 2 * counter }, body)
    const frame2 = encodeFrame({ ...common, sequence_id: 2 * counter + 1 }, body)
    this.#ws_client?.send(frame1, frame2, isToBoth)
    return msg_id
  }

  protected handle<Notice>(method: string, read: Read<Notice>, cb: (notice: Notice) => void): void {
    this.#notify.set(method, { read, cb })
  }

  #onMessage(data: ArrayBuffer) {
    const frame = decodeFrame(data)
    if (!frame) {
      ZvrtcLogger.log('decode message error')
      return
    }
    const { type, msg_id, method } = frame.meta
    if (type === RpcMetaType.RESPONSE || this.#request_response_generator_map.has(msg_id)) {
      this.#onAnswer(msg_id, frame.body)
    } else if (!this.#notify_map.has(msg_id)) {
      this.#notify_map.set(msg_id, seconds())
      if (this.#is_read_close) ZvrtcLogger.log('in close, ignore notify msg')
      else this.#onNotice(method, frame.body)
    }
  }

  #onAnswer(msg_id: string, body: Uint8Array) {
    const pending = this.#request_response_map.get(msg_id)
    if (!pending) return
    const answer = readBody(pending.read, body)
    // The copy of the other socket may be in order, and else the request runs out.
    if (!answer) return
    this.#request_response_map.delete(msg_id)
    if (this.#is_read_close && !LAST_METHODS.includes(pending.method_name)) return
    pending.cb?.(answer.message, false)
  }

  #onNotice(method: string, body: Uint8Array) {
    if (method !== NOTICES.vd_event) ZvrtcLogger.log('in on_stream_notify method: ', method)
    const handler = this.#notify.get(method)
    if (!handler) {
      ZvrtcLogger.log('find notify call back failed method : ', method)
      return
    }
    const notice = readBody(handler.read, body)
    if (notice) handler.cb(notice.message)
  }

  /** Ends the oldest request that is overdue; the others have their turn later. */
  #checkTimeout() {
    const now = seconds()
    this.#forgetBefore(now - MEMORY)
    for (const [msg_id, pending] of this.#request_response_map) {
      if (now <= pending.create_time + TIME_OUT) continue
      this.#request_response_map.delete(msg_id)
      this.#request_response_generator_map.delete(msg_id)
      if (!pending.cb) return
      ZvrtcLogger.log('timeout cb, cb_context : ', pending)
      pending.cb(decode(pending.read, new Uint8Array()), true)
      return
    }
  }

  #forgetBefore(time: number) {
    for (const known of [this.#request_response_generator_map, this.#notify_map]) {
      for (const [msg_id, since] of known) {
        if (since >= time) break
        if (!this.#request_response_map.has(msg_id)) known.delete(msg_id)
      }
    }
  }
}

function readBody<Message>(read: Read<Message>, body: Uint8Array) {
  try {
    return { message: decode(read, body) }
  } catch {
    ZvrtcLogger.log('decode message error')
    return undefined
  }
}
