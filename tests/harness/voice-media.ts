import { ZvrtcConnection } from '../../web-voice/media/connection'
import { ZvrtcStream } from '../../web-voice/media/stream'
import { RpcClient } from '../../web-voice/signalling/rpc-client'

export { listenTo, playTone } from './tones'

const SOUND = { audio: true, video: false }
const OWNER = { publish_user_id: 7, publish_room_id: 1 }

/** A stream on a computer with microphone and loudspeaker. */
export async function makeStream(isPublisher: boolean, bizType: number): Promise<ZvrtcStream> {
  const stream = new ZvrtcStream(undefined, 0, false, OWNER, isPublisher, bizType)
  stream.createStream(SOUND)
  stream.setStreamId(isPublisher ? 'own' : 'other')
  await stream.setAudioDeviceDetect(true, true)
  return stream
}

/** Connects a stream with a line of the page that does what the voice service would. */
export async function connect(stream: ZvrtcStream, sent?: MediaStream) {
  const isPublisher = stream.getIsPublisher()
  const [server, user] = [{ stream_server_id: 1 }, { user_id: 7, room_id: 1 }]
  const connection = new ZvrtcConnection(
    isPublisher,
    stream.getStreamId(),
    new RpcClient(),
    server,
    user,
    SOUND,
    {},
    undefined,
    OWNER,
  )
  const events: string[] = []
  connection.create_peer_connection()
  connection.add_stream(stream)
  for (const name of ['publish_ready', 'subscribe_ready'] as const) {
    connection.on(name, null, (of) => events.push(`${name} ${of?.getId()}`))
  }
  const line = connection.get_peer_connection()
  if (line) answerLate(line, () => events.push('answered'))

  const service = new RTCPeerConnection()
  connection.on('ice-candidate', null, (_isPublisher, _id, candidate, filed) => {
    if (filed === offer) service.addIceCandidate(candidate)
  })
  const offer = await connection.create_offer()
  if (!offer) throw new Error('There is no offer')
  await service.setRemoteDescription(offer)
  if (sent) for (const track of sent.getTracks()) service.addTrack(track, sent)
  service.onicecandidate = ({ candidate }) => {
    if (!candidate?.candidate) return
    const sdp = `a=${candidate.candidate.replace(/ generation.*/, '')} generation 0`
    connection.set_remote_candidate({ type: 3, sdp_info: { sdp } })
  }
  await service.setLocalDescription()
  const { sdp = '' } = service.localDescription ?? {}
  connection.set_remote_answer({ type: 2, sdp_info: { sdp } })
  const received = new MediaStream(service.getReceivers().map(({ track }) => track))
  return { connection, events, offer, received, service }
}

/** As a busy page does, the line stands before it is done with the answer. */
function answerLate(line: RTCPeerConnection, tell: () => void) {
  const take = line.setRemoteDescription.bind(line)
  line.setRemoteDescription = async (answer) => {
    await take(answer)
    while (line.iceConnectionState !== 'connected') {
      await new Promise((resolve) => line.addEventListener('iceconnectionstatechange', resolve))
    }
    tell()
  }
}
