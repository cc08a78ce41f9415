export interface MixedAudio {
  track: MediaStreamTrack | undefined
  end: () => void
}

/** What several streams sound like together, as one track. Those without sound are left out. */
export function mixAudio(streams: MediaStream[], volume: number): MixedAudio {
  const context = new AudioContext()
  const destination = context.createMediaStreamDestination()
  for (const stream of streams) {
    if (!stream.getAudioTracks().length) continue
    const gain = context.createGain()
    gain.gain.value = volume
    context.createMediaStreamSource(stream).connect(gain).connect(destination)
  }
  return { track: destination.stream.getAudioTracks()[0], end: () => void context.close() }
}
