/** Media that sound like a tuning fork until they are ended. */
export function playTone(frequency: number) {
  const context = new AudioContext()
  const oscillator = new OscillatorNode(context, { frequency })
  const output = context.createMediaStreamDestination()
  oscillator.connect(output)
  oscillator.start()
  return { media: output.stream, end: () => context.close() }
}

/** Tells the loudest tones, in steps of some 12 hertz. A received stream needs a player to be heard. */
export function listenTo(media: MediaStream) {
  const context = new AudioContext()
  const analyser = new AnalyserNode(context, { fftSize: 4096, smoothingTimeConstant: 0 })
  context.createMediaStreamSource(media).connect(analyser)
  const levels = new Float32Array(analyser.frequencyBinCount)
  const hears = (frequency: number) => {
    analyser.getFloatFrequencyData(levels)
    const place = Math.round((frequency * analyser.fftSize) / context.sampleRate)
    return Number(levels[place]) > -40
  }
  return { hears, end: () => context.close() }
}
