import { ZvrtcLogger } from '../logger'

const ATTRIBUTES = ['cname', 'msid', 'mslabel', 'label']

interface VideoSource {
  /** The description without what it said of this source. */
  lines: string[]
  /** Where the video ends. */
  end: number
  ssrc: string
  /** The source of its retransmissions. */
  rtx: string | undefined
  attributes: Map<string, string>
}

/** Announces three layers of the video, each a source of its own, in place of the one. */
export function munge_sdp_for_simulcasting(lines: string[]): string[] {
  const video = takeVideoSource(lines, findPair) ?? takeVideoSource(lines, findSingle)
  if (video === 'layered') {
    ZvrtcLogger.log('The SDP already contains a SIM attribute, munging will be skipped')
    return lines
  }
  if (!video) {
    ZvrtcLogger.log("Couldn't find the video SSRC, simulcasting NOT enabled")
    return lines
  }
  const layers = [video.ssrc, newSource(), newSource()]
  // Where the video has no retransmissions, its layers have none either.
  const retransmissions = video.rtx ? [video.rtx, newSource(), newSource()] : []
  const described = layers.flatMap((ssrc, layer) => [
    ssrc,
    ...retransmissions.slice(layer, layer + 1),
  ])
  const added = [
    ...described.flatMap((ssrc) =>
      ATTRIBUTES.filter((name) => video.attributes.has(name)).map(
        (name) => `a=ssrc:${ssrc} ${name}:${video.attributes.get(name)}`,
      ),
    ),
    `a=ssrc-group:SIM ${layers.join(' ')}`,
    ...retransmissions.map((rtx, layer) => `a=ssrc-group:FID ${layers[layer]} ${rtx}`),
  ]
  return video.lines.toSpliced(video.end, 0, ...added)
}

const newSource = () => String(Math.floor(Math.random() * 4294967295))

const findPair = (line: string) => line.match(/a=ssrc-group:FID (\d+) (\d+)/)
const findSingle = (line: string) => line.match(/a=ssrc:(\d+)/)

/** Takes the first video's source out of the lines, from the line that names it on. */
function takeVideoSource(
  lines: string[],
  find: (line: string) => RegExpMatchArray | null,
): VideoSource | 'layered' | undefined {
  const kept: string[] = []
  const attributes = new Map<string, string>()
  let isVideo = false
  let ssrc: string | undefined
  let rtx: string | undefined
  for (const [index, line] of lines.entries()) {
    const medium = line.match(/^m=(\w+)/)?.[1]
    if (medium && ssrc) {
      return { lines: [...kept, ...lines.slice(index)], end: kept.length, ssrc, rtx, attributes }
    }
    isVideo ||= medium === 'video'
    if (isVideo && /a=ssrc-group:SIM \d+ \d+ \d+/.test(line)) return 'layered'
    const found = isVideo && !ssrc && find(line)
    if (found) [, ssrc, rtx] = found
    else if (ssrc && line.startsWith(`a=ssrc:${ssrc} `)) {
      const [, name = '', value = ''] = line.match(/ (\w+):(.*)/) ?? []
      attributes.set(name, value)
    } else if (!rtx || !line.startsWith(`a=ssrc:${rtx} `)) kept.push(line)
  }
  return ssrc ? { lines: kept, end: kept.length, ssrc, rtx, attributes } : undefined
}
