import { vi } from 'vitest'
import { bytesToText, decode, encode, textToBytes } from '#common/voice/signalling/codec'
import { decodeFrame, encodeFrame } from '#common/voice/signalling/frame'
import { METHODS, NOTICES } from '#common/voice/signalling/methods'
import * as schema from '#common/voice/signalling/schema.js'
import { TestSocket } from '../signalling/test-sockets'

/** The one room, and who speaks there: whoever joins hears of his stream. */
export const ROOM = 5
export const SPEAKER = 8
const STREAM = `s${SPEAKER}`

const { REQUEST, RESPONSE } = schema.RpcMetaType
const label = textToBytes('STREAM_LABEL_CHOSEN_SINGLE')

const agent = (domain: string, place: number) => ({
  stream_server_info: { server_id: 101 + place },
  signal_agent_info: { domain, server_id: 201 + place },
})
export const gates = (...domains: string[]) => ({ result: 0, schedule_info: domains.map(agent) })

const later = <Value>(milliseconds: number, give: () => Value) =>
  new Promise<Value>((resolve) => setTimeout(() => resolve(give()), milliseconds))

/** A page, its devices and a voice service. All of them take some milliseconds to answer. */
export function startService() {
  const service = {
    /** What HTTP gives as the schedule. */
    schedule: gates('ws://a', 'ws://b') as object,
    /** What joins are answered, in turn; then they succeed. */
    joinResults: [] as number[],
    /** How many requests of a method get no answer. */
    late: {} as { [method: string]: number },
    /** What the computer has. */
    devices: ['audioinput', 'audiooutput'],
    /** Nobody reaches it any more. */
    isAway: false,
    /** The methods that were asked, in order. */
    asked: [] as string[],
    /** To whom each broadcast went. */
    broadcasts: [] as number[][],
    /** The signal agents that each leave named. */
    leaves: [] as (number[] | undefined)[],
    /** Of those who are in the room. */
    visits: new Set<string>(),
    count: (method: string) => service.asked.filter((asked) => asked === method).length,
    stop() {
      service.isAway = true
      for (const socket of TestSocket.all) socket.end()
    },
    beginSpeaking: () => tellOfSpeaker(schema.StreamState.SS_READY),
    endSpeaking: () => tellOfSpeaker(schema.StreamState.SS_FAILED),
  }
  let notices = 0
  function tellOfSpeaker(state: schema.StreamState) {
    const notice = { stream_id: STREAM, publisher_uid: SPEAKER, label, state }
    const msg_id = `notice ${notices++}`
    const meta = { type: REQUEST, method: NOTICES.publisher_stream_event, msg_id }
    const frame = encodeFrame(meta, encode(schema.writePublisherStreamEvent, notice))
    for (const socket of TestSocket.all) socket.receive(frame)
  }
  const visitOf = (info: schema.BaseInfo | undefined) => bytesToText(info?.user_session_id)
  const answers: { [method: string]: (body: Uint8Array) => Uint8Array } = {
    [METHODS.join_channel](body) {
      const result = service.joinResults.shift() ?? 0
      const { base_info } = decode(schema.readJoinChannelRequest, body)
      if (!result) service.visits.add(visitOf(base_info))
      const stream_id = textToBytes(STREAM)
      const stream_infos = [{ user_id: SPEAKER, stream_id, room_id: ROOM, label }]
      const people = { user_infos: [{ user_id: SPEAKER }], stream_infos }
      const answer = { result, srv_resp: '{"msg":"满了"}', id: 99, ...people }
      return encode(schema.writeJoinChannelResponse, answer)
    },
    [METHODS.leave_channel](body) {
      const { base_info } = decode(schema.readLeaveChannelRequest, body)
      service.visits.delete(visitOf(base_info))
      service.leaves.push(base_info?.client_info?.signalagent_ids)
      return new Uint8Array()
    },
    [METHODS.broadcast](body) {
      const { dst_users } = decode(schema.readBroadcastRequest, body)
      service.broadcasts.push(dst_users.map(({ user_id }) => user_id))
      return new Uint8Array()
    },
    [METHODS.zvrtc_gate_list]: () => encode(schema.writeZvrtcGateListResponse, gates('ws://a')),
    [METHODS.version]: () => encode(schema.writeVersionResponse, { version: '1' }),
  }
  const seen = new Set<string>()
  class ServiceSocket extends TestSocket {
    constructor(url: string) {
      super(url)
      later(2, () => this.isClosed || (service.isAway ? this.fail() : this.onopen()))
    }
    override send(frame: Uint8Array<ArrayBuffer>) {
      const { meta, body } = decodeFrame(frame) ?? {}
      if (!meta || !body || seen.has(meta.msg_id)) return
      seen.add(meta.msg_id)
      const { method, msg_id } = meta
      const answer = answers[method] ?? (() => new Uint8Array())
      service.asked.push(method)
      const isLate = service.count(method) <= (service.late[method] ?? 0)
      later(1, () => answer(body)).then((bytes) =>
        later(1, () => {
          if (isLate || this.isClosed) return
          this.receive(encodeFrame({ type: RESPONSE, method, msg_id }, bytes))
        }),
      )
    }
  }
  TestSocket.all = []
  vi.stubGlobal('WebSocket', ServiceSocket)
  vi.stubGlobal('location', { href: '' })
  vi.stubGlobal('fetch', () => later(3, () => Response.json(service.schedule)))
  const enumerateDevices = () =>
    later(2, () => service.devices.map((kind) => ({ kind, deviceId: 'x' })))
  vi.stubGlobal('navigator', { userAgent: '', platform: '', mediaDevices: { enumerateDevices } })
  return service
}
