const SAMPLES = 2048
const AUDIBLE = 0.01

/** When this page last played a sound that can be heard. */
let heardAt = Number.NEGATIVE_INFINITY

const context = new AudioContext()
const analysers = new Map<MediaProvider, AnalyserNode>()
const samples = new Float32Array(SAMPLES)

function analyserOf(media: MediaStream): AnalyserNode {
  const known = analysers.get(media)
  if (known) return known
  const analyser = new AnalyserNode(context, { fftSize: SAMPLES })
  context.createMediaStreamSource(media).connect(analyser)
  analysers.set(media, analyser)
  return analyser
}

setInterval(() => {
  for (const { srcObject, muted, volume } of document.querySelectorAll('audio')) {
    if (!(srcObject instanceof MediaStream) || muted || volume === 0) continue
    analyserOf(srcObject).getFloatTimeDomainData(samples)
    if (samples.some((sample) => Math.abs(sample) > AUDIBLE)) heardAt = performance.now()
  }
}, 20)

/** For how many milliseconds the page has been silent. */
export const silence = () => performance.now() - heardAt
