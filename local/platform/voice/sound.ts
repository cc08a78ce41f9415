import type { RTCPeerConnection, RtpPacket } from 'werift'

/** The service's end of a connection that carries one sound. Its client makes the offer. */
export interface SoundLine {
  sdp: string
  candidates: string[]
  close(): void
}

interface Listener {
  isConnected(): void
  /** With the packet's level, in decibels below the loudest. */
  hasHeard(packet: RtpPacket, level: number): void
}

const LOOPBACK = '127.0.0.1'
const SILENCE = 127
const MEDIA_ID = 'urn:ietf:params:rtp-hdrext:sdes:mid'
const AUDIO_LEVEL = 'urn:ietf:params:rtp-hdrext:ssrc-audio-level'

/** Hears what a client sends. */
export async function openEar(offer: string, listener: Listener): Promise<SoundLine> {
  const connection = await openConnection()
  connection.onTrack.subscribe((track) => {
    if (track.kind !== 'audio') return
    track.onReceiveRtp.subscribe((packet, extensions) => {
      listener.hasHeard(packet, extensions?.[AUDIO_LEVEL]?.level ?? SILENCE)
    })
  })
  connection.connectionStateChange.subscribe((state) => {
    if (state === 'connected') listener.isConnected()
  })
  return answer(connection, offer)
}

/** Lets a client hear what is given to `send`. */
export async function openMouth(
  offer: string,
): Promise<SoundLine & { send(packet: RtpPacket): void }> {
  const connection = await openConnection()
  const { sender } = connection.addTransceiver('audio', { direction: 'sendonly' })
  const send = (packet: RtpPacket) => {
    // The sender writes into what it gets, which others send as well.
    const own = packet.clone()
    own.header.extensions = []
    sender.sendRtp(own).catch(() => {})
  }
  return { ...(await answer(connection, offer)), send }
}

/** The library comes with the first connection: the platform starts without it. */
async function openConnection(): Promise<RTCPeerConnection> {
  const { RTCPeerConnection, RTCRtpCodecParameters, RTCRtpHeaderExtensionParameters } =
    await import('werift')
  const opus = new RTCRtpCodecParameters({ mimeType: 'audio/opus', clockRate: 48000, channels: 2 })
  // Nobody shows anything, but some clients offer to look.
  const vp8 = new RTCRtpCodecParameters({ mimeType: 'video/VP8', clockRate: 90000 })
  const extensions = [MEDIA_ID, AUDIO_LEVEL].map(
    (uri) => new RTCRtpHeaderExtensionParameters({ uri }),
  )
  return new RTCPeerConnection({
    // Clients find the service, which so needs to know nothing of their addresses.
    iceLite: true,
    iceServers: [],
    // No addresses but the one given here.
    iceUseIpv4: false,
    iceUseIpv6: false,
    iceAdditionalHostAddresses: [LOOPBACK],
    iceInterfaceAddresses: { udp4: LOOPBACK },
    codecs: { audio: [opus], video: [vp8] },
    headerExtensions: { audio: extensions, video: [] },
  })
}

async function answer(connection: RTCPeerConnection, offer: string): Promise<SoundLine> {
  const close = () => void connection.close().catch(() => {})
  try {
    await connection.setRemoteDescription({ type: 'offer', sdp: offer })
    await connection.setLocalDescription(await connection.createAnswer())
  } catch (error) {
    close()
    throw error
  }
  // Clients cut candidates at both ends, and count on these words there.
  const sdp = (connection.localDescription?.sdp ?? '').replace(/ ufrag \S+/g, '')
  return { sdp, candidates: [...new Set(sdp.match(/^a=candidate:.*$/gm))], close }
}
