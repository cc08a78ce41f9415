import { randomUUID } from 'node:crypto'
import type { RtpPacket } from 'werift'
import { textToBytes } from '#common/voice/signalling/codec'
import { type StreamLabel, StreamState } from '#common/voice/signalling/schema.js'
import type { SignalAgents } from './agents'
import { introduce, type Stay, type VoiceRooms } from './rooms'
import { openEar, openMouth, type SoundLine } from './sound'

const AUDIO_CHANNEL = 11
/** Milliseconds between two reports of who is how loud. */
const REPORT_INTERVAL = 200
/** A packet of silence for the opus codec, and how many of them end what somebody says. */
const SILENCE = Buffer.from([0xf8, 0xff, 0xfe])
const ENDING = 3
/** What a level of 0 is on the scale of clients. */
const LOUDEST = 90.3

const CHOSEN = textToBytes('STREAM_LABEL_CHOSEN_SINGLE' satisfies keyof typeof StreamLabel)

/** What somebody says, forwarded to each who listens while he isn't muted. */
class Stream {
  line: SoundLine | undefined
  isReady = false
  readonly listeners = new Map<Stay, Awaited<ReturnType<typeof openMouth>>>()
  #loudest = 0
  /** What turns a packet's number into that of the forwarded one; none during a pause. */
  #shift: number | undefined
  #lastNumber = 0
  #silentPackets = 0

  constructor(
    readonly id: string,
    readonly stay: Stay,
  ) {}

  forward(packet: RtpPacket, level: number): void {
    const { isMuted } = this.stay
    // Without some silence at its end, listeners make up how a broken off word goes on.
    this.#silentPackets = isMuted ? this.#silentPackets + 1 : 0
    if (this.#silentPackets > ENDING) {
      this.#shift = undefined
      return
    }
    if (isMuted) packet.payload = SILENCE
    const { header } = packet
    // With the publisher's own numbers, a pause would count as loss.
    if (this.#shift === undefined) {
      this.#shift = this.#lastNumber + 1 - header.sequenceNumber
      header.marker = true
    }
    header.sequenceNumber = (header.sequenceNumber + this.#shift) & 0xffff
    this.#lastNumber = header.sequenceNumber
    for (const mouth of this.listeners.values()) mouth.send(packet)
    if (!isMuted) this.#loudest = Math.max(this.#loudest, LOUDEST - level)
  }

  /** Of the loudest moment since the last call. */
  takeVolume(): number {
    const volume = this.#loudest
    this.#loudest = 0
    return volume
  }

  close(): void {
    this.line?.close()
    for (const mouth of this.listeners.values()) mouth.close()
    this.listeners.clear()
  }
}

/** Who says something in the voice rooms, and who hears it. */
export class VoiceStreams {
  #streams = new Map<string, Stream>()
  #reports: NodeJS.Timeout | undefined

  constructor(
    private rooms: VoiceRooms,
    private agents: SignalAgents,
  ) {}

  open(): void {
    this.rooms.listen({
      hasGone: (stay) => {
        for (const stream of this.#streams.values()) {
          this.ignore(stay, stream.id)
          if (stream.stay === stay) this.#end(stream)
        }
      },
    })
  }

  /** What whoever comes can listen to at once. */
  describe(subChannelId: number) {
    return this.#readyIn(subChannelId).map(({ id, stay }) => ({
      user_id: stay.info.user_id,
      stream_id: textToBytes(id),
      room_id: stay.info.room_id,
      ...labelOf(stay),
    }))
  }

  async publish(stay: Stay, offer: string) {
    const stream = new Stream(randomUUID(), stay)
    stream.line = await openEar(offer, {
      hasHeard: (packet, level) => stream.forward(packet, level),
      isConnected: () => {
        stream.isReady = true
        this.#tell(stream, StreamState.SS_READY)
      },
    })
    if (this.rooms.stayOf(stay.info.user_id) !== stay) stream.close()
    else this.#begin(stream)
    return { id: stream.id, line: stream.line }
  }

  unpublish(stay: Stay, id: string): void {
    const stream = this.#streams.get(id)
    if (stream?.stay === stay) this.#end(stream)
  }

  async listen(stay: Stay, id: string, offer: string): Promise<SoundLine | undefined> {
    const stream = this.#streams.get(id)
    if (stream?.stay.info.room_id !== stay.info.room_id) return undefined
    const mouth = await openMouth(offer)
    const isOver = this.rooms.stayOf(stay.info.user_id) !== stay || !this.#streams.has(id)
    this.ignore(stay, id)
    if (isOver) mouth.close()
    else stream.listeners.set(stay, mouth)
    return mouth
  }

  ignore(stay: Stay, id: string): void {
    const listeners = this.#streams.get(id)?.listeners
    listeners?.get(stay)?.close()
    listeners?.delete(stay)
  }

  #readyIn = (subChannelId: number) =>
    [...this.#streams.values()].filter(
      ({ stay, isReady }) => isReady && stay.info.room_id === subChannelId,
    )

  #begin(stream: Stream): void {
    for (const earlier of this.#streams.values()) {
      if (earlier.stay === stream.stay) this.#end(earlier)
    }
    this.#streams.set(stream.id, stream)
    this.#reports ??= setInterval(() => this.#reportVolumes(), REPORT_INTERVAL).unref()
  }

  #end(stream: Stream): void {
    if (!this.#streams.delete(stream.id)) return
    stream.close()
    if (stream.isReady) this.#tell(stream, StreamState.SS_FAILED)
    if (this.#streams.size > 0) return
    clearInterval(this.#reports)
    this.#reports = undefined
  }

  #tell({ id, stay }: Stream, state: StreamState): void {
    const { info } = stay
    for (const other of this.rooms.staysIn(info.room_id)) {
      if (other === stay) continue
      this.agents.tell(other, 'publisher_stream_event', {
        publisher_uid: info.user_id,
        stream_id: id,
        publisher_room_id: info.room_id,
        ...labelOf(stay),
        state,
        base_info: introduce(stay),
      })
    }
  }

  /** Clients believe only what names their own business and call. */
  #reportVolumes(): void {
    const rooms = new Set([...this.#streams.values()].map(({ stay }) => stay.info.room_id))
    for (const room of rooms) {
      const streams_vd = this.#readyIn(room).map((stream) => ({
        stream_id: stream.id,
        users_vd: [{ uid: stream.stay.info.user_id, volume: stream.takeVolume() }],
      }))
      for (const stay of this.rooms.staysIn(room)) {
        const { biz_type, tracer_id } = stay.info
        const channel_base_info = { biz_type, ...(tracer_id && { tracer_id }) }
        this.agents.tell(stay, 'vd_event', { channel_base_info, streams_vd })
      }
    }
  }
}

/** Clients of voice channels listen to streams of this label alone. */
const labelOf = ({ info }: Stay) => (info.biz_type === AUDIO_CHANNEL ? { label: CHOSEN } : {})
