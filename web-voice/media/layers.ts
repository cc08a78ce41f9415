/** Sends the video in three sizes, each in three frame rates, from which the service chooses. */
export function addLayers(connection: RTCPeerConnection, media: MediaStream): void {
  const [audio] = media.getAudioTracks()
  const [video] = media.getVideoTracks()
  if (audio) connection.addTransceiver(audio, { direction: 'sendonly' })
  if (!video) return
  const scalabilityMode = 'L1T3'
  const sendEncodings = [
    { rid: 'l', scaleResolutionDownBy: 4, scalabilityMode },
    { rid: 'm', scaleResolutionDownBy: 2, scalabilityMode },
    { rid: 'h', scalabilityMode },
  ]
  connection.addTransceiver(video, { direction: 'sendonly', sendEncodings })
}

export const LAYERS: RTCRtpEncodingParameters[] = [
  { rid: 'h', active: true },
  { rid: 'm', active: true, scaleResolutionDownBy: 2 },
  { rid: 'l', active: true, scaleResolutionDownBy: 4 },
]
