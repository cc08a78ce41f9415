import { afterEach, expect, test, vi } from 'vitest'
import { MediaStreamTrack, RTCPeerConnection, RtpHeader, RtpPacket } from 'werift'
import { bytesToText, textToBytes } from '#common/voice/signalling/codec'
import { type BaseInfo, StreamState } from '#common/voice/signalling/schema.js'
import type { State } from '../state'
import type { SignalAgents } from './agents'
import { VoiceRooms } from './rooms'
import type { SoundLine } from './sound'
import { VoiceStreams } from './streams'

const ROOM = 7
const ends: (() => unknown)[] = []
afterEach(async () => {
  for (const end of ends.splice(0)) await end()
})

function open() {
  const rooms = new VoiceRooms({ subChannels: {} } as State)
  const told: { uid: number; name: string; notice: Record<string, unknown> }[] = []
  const tell: SignalAgents['tell'] = ({ info }, name, notice) =>
    void told.push({ uid: info.user_id, name, notice: notice as Record<string, unknown> })
  const streams = new VoiceStreams(rooms, { tell } as SignalAgents)
  streams.open()
  ends.push(() => rooms.clear())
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
  const volumes = (uid: number) =>
    told.findLast((each) => each.uid === uid && each.name === 'vd_event')?.notice
  return { rooms, streams, enter, events, volumes }
}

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

/** Somebody's sound, of which every packet bears its own number as its content. */
async function talk({ streams }: ReturnType<typeof open>, stay: ReturnType<VoiceRooms['enter']>) {
  const connection = connect()
  const track = new MediaStreamTrack({ kind: 'audio' })
  connection.addTrack(track)
  const { id, line } = await streams.publish(stay, await offer(connection))
  await accept(connection, line)
  await vi.waitFor(() => expect(streams.describe(ROOM)).toHaveLength(1))
  let last = 65_530
  const say = () => {
    last = (last + 1) % 65_536
    const header = new RtpHeader({ sequenceNumber: last, timestamp: last * 960, payloadType: 111 })
    track.writeRtp(new RtpPacket(header, Buffer.from(`${last}`)))
  }
  return { id, say, line }
}

async function listen(
  { streams }: ReturnType<typeof open>,
  stay: ReturnType<VoiceRooms['enter']>,
  id: string,
) {
  const connection = connect()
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
  await vi.waitFor(() => expect(connection.connectionState).toBe('connected'))
  return heard
}

test('a pause leaves no gap in what listeners get, and nothing said meanwhile', async () => {
  const service = open()
  const [speaker, first, second] = [service.enter(1), service.enter(2), service.enter(3)]
  const { id, say, line } = await talk(service, speaker)
  for (const candidate of line.candidates) {
    expect(candidate).toMatch(/^a=candidate:\S+ 1 udp \d+ 127\.0\.0\.1 \d+ typ host generation 0$/)
    expect(line.sdp).toContain(`${candidate}\r\n`)
  }
  const listeners = [await listen(service, first, id), await listen(service, second, id)]
  const hear = async (count: number) => {
    for (const heard of listeners) await vi.waitFor(() => expect(heard).toHaveLength(count))
  }
  for (let count = 1; count <= 10; count++) {
    say()
    await hear(count)
  }
  speaker.isMuted = true
  for (let count = 0; count < 20; count++) say()
  await hear(13)
  speaker.isMuted = false
  say()
  await hear(14)
  for (const heard of listeners) {
    const start = heard[0]?.number ?? 0
    expect(heard.map(({ number }) => (number - start + 65_536) % 65_536)).toEqual([
      ...Array(14).keys(),
    ])
    expect([heard[0]?.text, heard[9]?.text, heard[13]?.text]).toEqual(['65531', '4', '25'])
    expect(heard[10]?.text).not.toBe('5')
  }
})

test('others hear when a stream begins and ends, and how loud it is', async () => {
  const service = open()
  const [speaker, listener] = [service.enter(1), service.enter(2)]
  const { id } = await talk(service, speaker)
  const stream = { publisher_uid: 1, stream_id: id, publisher_room_id: ROOM }
  expect(service.events(2)).toMatchObject([{ ...stream, state: StreamState.SS_READY }])
  expect(service.events(1)).toEqual([])
  const [described] = service.streams.describe(ROOM)
  expect(bytesToText(described?.label)).toBe('STREAM_LABEL_CHOSEN_SINGLE')
  await vi.waitFor(() =>
    expect(service.volumes(2)).toEqual({
      channel_base_info: { biz_type: 11, tracer_id: textToBytes('call of 2') },
      streams_vd: [{ stream_id: id, users_vd: [{ uid: 1, volume: 0 }] }],
    }),
  )
  service.streams.unpublish(listener, id)
  expect(service.events(2)).toHaveLength(1)
  service.streams.unpublish(speaker, id)
  expect(service.events(2)[1]).toMatchObject({ ...stream, state: StreamState.SS_FAILED })
  expect(await service.streams.listen(listener, id, '')).toBeUndefined()

  const next = await talk(service, service.enter(4, 8))
  expect(service.streams.describe(ROOM)).toEqual([
    { user_id: 4, room_id: ROOM, stream_id: textToBytes(next.id) },
  ])
  const stay = service.rooms.stayOf(4)
  if (stay) service.rooms.leave(stay)
  expect(service.events(2).at(-1)).toMatchObject({
    stream_id: next.id,
    state: StreamState.SS_FAILED,
  })
  expect(service.streams.describe(ROOM)).toEqual([])
})
