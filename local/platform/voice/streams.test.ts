/*
 * Runs `VoiceStreams` and real `VoiceRooms` against werift connections on the loopback address,
 * with only the signal agents replaced by a recorder. `open` builds the service, `talk` publishes
 * a stream and `listen` subscribes to one, both through a real offer and answer. Packets carry
 * their own number as payload, so the tests can tell what was forwarded, replaced by silence or
 * dropped. Whatever a test opens goes into `ends`, which is emptied after it.
 */
import { retry } from 'es-toolkit'
import { afterEach, expect, test, vi } from 'vitest'
import { MediaStreamTrack, RTCPeerConnection, RtpHeader, RtpPacket } from 'werift'
import { bytesToText, textToBytes } from '#common/voice/signalling/codec'
import { type BaseInfo, StreamState } from '#common/voice/signalling/schema.js'
import type { State } from '../state'
import type { SignalAgents } from './agents'
import { type Stay, VoiceRooms } from './rooms'
import type { SoundLine } from './sound'
import { VoiceStreams } from './streams'

const ROOM = 7
type Service = ReturnType<typeof open>
const ends: (() => unknown)[] = []
afterEach(async () => {
  // `splice(0)` takes the entries out before they run, so the next test starts with an empty list
  // even if one of them throws.
  for (const end of ends.splice(0)) await end()
})

function open() {
  const rooms = new VoiceRooms({ subChannels: {} } as State)
  const told: { uid: number; name: string; notice: Record<string, unknown> }[] = []
  // Keeps each notice with its receiver's uid instead of sending it, which lets `events` and
  // `volumes` ask what one person was told.
  const tell: SignalAgents['tell'] = ({ info }, name, notice) =>
    void told.push({ uid: info.user_id, name, notice: notice as Record<string, unknown> })
  const streams = new VoiceStreams(rooms, { tell } as SignalAgents)
  // Subscribes to departures from the rooms. Without it, leaving a room would not end a stream.
  streams.open()
  ends.push(() => rooms.clear())
  // The default `biz_type` of 11 is the one whose streams get a label.
  const enter = (user_id: number, biz_type = 11, isMuted = false) => {
    const tracer_id = textToBytes(`call of ${user_id}`)
    const info = { user_id, room_id: ROOM, biz_type, tracer_id } as BaseInfo
    const stay = rooms.enter(info, isMuted)
    rooms.setReachable(stay, true)
    return stay
  }
  const events = (uid: number) =>
    told.flatMap(({ notice, ...each }) =>
      each.uid === uid && each.name === 'publisher_stream_event' ? [notice] : [],
    )
  // Volume reports repeat on a timer, so just the latest one counts.
  const volumes = (uid: number) =>
    told.findLast((each) => each.uid === uid && each.name === 'vd_event')?.notice
  return { rooms, streams, enter, events, volumes }
}

/**
 * Restricted to loopback, like the service's own end, so that both sides have an address in
 * common.
 */
function connect() {
  const connection = new RTCPeerConnection({
    iceServers: [],
    iceUseIpv4: false,
    iceUseIpv6: false,
    iceAdditionalHostAddresses: ['127.0.0.1'],
    iceInterfaceAddresses: { udp4: '127.0.0.1' },
  })
  ends.push(() => connection.close())
  return connection
}

async function offer(connection: RTCPeerConnection): Promise<string> {
  await connection.setLocalDescription(await connection.createOffer())
  return connection.localDescription?.sdp ?? ''
}

const accept = (connection: RTCPeerConnection, line?: SoundLine) =>
  connection.setRemoteDescription({ type: 'answer', sdp: line?.sdp ?? '' })

/**
 * The library's end of a client says the last word of its greeting once, and a busy machine may lose
 * it. Browsers say it again.
 */
const persist = <Result>(connectOnce: () => Promise<Result>) => retry(connectOnce, 10)
const PATIENCE = { timeout: 3000 }

/** Somebody's sound. Every packet has its own number as its content, which `say` gives. */
const talk = ({ streams }: Service, stay: Stay) =>
  persist(async () => {
    const connection = connect()
    const track = new MediaStreamTrack({ kind: 'audio' })
    connection.addTrack(track)
    const { id, line } = await streams.publish(stay, await offer(connection))
    await accept(connection, line)
    // `describe` lists a stream only once its connection is up, so this waits for the connection
    // and not just for the publish call.
    await vi.waitFor(() => expect(streams.describe(ROOM)).toHaveLength(1), PATIENCE)
    // Starts just below the 16-bit limit so that the numbers wrap early: the first packet is
    // 65531, the fifth 65535 and the sixth 0.
    let sequenceNumber = 65_530
    const say = () => {
      sequenceNumber = (sequenceNumber + 1) % 65_536
      // 960 samples are 20 milliseconds at the 48 kHz clock of opus.
      const timestamp = sequenceNumber * 960
      const header = new RtpHeader({ sequenceNumber, timestamp, payloadType: 111 })
      track.writeRtp(new RtpPacket(header, Buffer.from(`${sequenceNumber}`)))
      return `${sequenceNumber}`
    }
    return { id, say, line }
  })

/** Gives all that is heard from the first packet on. */
const listen = ({ streams }: Service, stay: Stay, id: string, say: () => string) =>
  persist(async () => {
    const connection = connect()
    // Video is offered as well, since the service has to cope with clients that do so although it
    // sends sound alone.
    for (const kind of ['audio', 'video'] as const) {
      connection.addTransceiver(kind, { direction: 'recvonly' })
    }
    const heard: { number: number; text: string }[] = []
    connection.onTrack.subscribe((track) => {
      track.onReceiveRtp.subscribe(({ header, payload }) => {
        heard.push({ number: header.sequenceNumber, text: String(payload) })
      })
    })
    await accept(connection, await streams.listen(stay, id, await offer(connection)))
    // `waitFor` repeats this, and each round says something new, because packets forwarded before
    // the listener is connected do not reach it. The returned array goes on filling afterwards.
    await vi.waitFor(() => {
      say()
      expect(heard).not.toEqual([])
    }, PATIENCE)
    return heard
  })

test('a pause leaves no gap in what listeners get, and nothing said meanwhile', async () => {
  const service = open()
  const [speaker, first, second] = [service.enter(1), service.enter(2), service.enter(3)]
  const { id, say, line } = await talk(service, speaker)
  for (const candidate of line.candidates) {
    expect(candidate).toMatch(/^a=candidate:\S+ 1 udp \d+ 127\.0\.0\.1 \d+ typ host generation 0$/)
    expect(line.sdp).toContain(`${candidate}\r\n`)
  }
  // The second listener joins later, and what is said meanwhile also reaches the first, so the two
  // lists may differ in length.
  const listeners = [await listen(service, first, id, say), await listen(service, second, id, say)]
  const arrives = async (text: string) => {
    for (const heard of listeners) {
      await vi.waitFor(() => expect(heard.at(-1)?.text).toBe(text))
    }
  }
  const before = say()
  await arrives(before)
  speaker.isMuted = true
  // The first three packets go out with their payload replaced by silence. From the fourth on the
  // stream drops them and forgets its number shift.
  for (let count = 0; count < 20; count++) say()
  // These bytes are not valid UTF-8, so they are turned into text the same way as received
  // payloads to be comparable.
  const silence = String(Buffer.from([0xf8, 0xff, 0xfe]))
  // Muting is checked when a packet arrives at the service, not when it is said, so unmuting has
  // to wait until silence has come through.
  await arrives(silence)
  speaker.isMuted = false
  const after = say()
  await arrives(after)
  for (const heard of listeners) {
    const texts = heard.map(({ text }) => text)
    expect(texts.slice(-5)).toEqual([before, silence, silence, silence, after])
    const start = heard[0]?.number ?? 0
    // Forwarded numbers must rise by one throughout. If 65531 is the first to arrive, the shift is
    // 0 + 1 - 65531 = -65530, which makes it 1; packet 0 after the wrap becomes -65530 & 0xffff =
    // 6. After the pause a new shift continues from the last silent packet.
    expect(heard.map(({ number }) => number - start)).toEqual([...heard.keys()])
  }
})

test('others hear when a stream begins and ends, and how loud it is', async () => {
  const service = open()
  const [speaker, listener] = [service.enter(1), service.enter(2)]
  const { id } = await talk(service, speaker)
  const stream = { publisher_uid: 1, stream_id: id, publisher_room_id: ROOM }
  expect(service.events(2)).toMatchObject([{ ...stream, state: StreamState.SS_READY }])
  // The publisher gets no notice of his own stream.
  expect(service.events(1)).toEqual([])
  const [described] = service.streams.describe(ROOM)
  expect(bytesToText(described?.label)).toBe('STREAM_LABEL_CHOSEN_SINGLE')
  // The report names the listener's own call, not the speaker's. Nothing has been said yet, so the
  // volume is 0.
  await vi.waitFor(() =>
    expect(service.volumes(2)).toEqual({
      channel_base_info: { biz_type: 11, tracer_id: textToBytes('call of 2') },
      streams_vd: [{ stream_id: id, users_vd: [{ uid: 1, volume: 0 }] }],
    }),
  )
  // Only the stay that published a stream can end it, so this attempt causes no further event.
  service.streams.unpublish(listener, id)
  expect(service.events(2)).toHaveLength(1)
  service.streams.unpublish(speaker, id)
  expect(service.events(2)[1]).toMatchObject({ ...stream, state: StreamState.SS_FAILED })
  expect(await service.streams.listen(listener, id, '')).toBeUndefined()

  const next = await talk(service, service.enter(4, 8))
  // With a `biz_type` other than 11 the description carries no label at all.
  expect(service.streams.describe(ROOM)).toEqual([
    { user_id: 4, room_id: ROOM, stream_id: textToBytes(next.id) },
  ])
  const stay = service.rooms.stayOf(4)
  // Leaving without unpublishing must end the stream too, through the `hasGone` listener.
  if (stay) service.rooms.leave(stay)
  expect(service.events(2).at(-1)).toMatchObject({
    stream_id: next.id,
    state: StreamState.SS_FAILED,
  })
  expect(service.streams.describe(ROOM)).toEqual([])
})
