type Kind = 'audio' | 'video'

/** What the browser tells of a stream that is sent or received. */
export interface RtpReport {
  type: string
  kind?: Kind
  /** In milliseconds. */
  timestamp?: number
  bytesSent?: number
  bytesReceived?: number
  retransmittedPacketsSent?: number
  packetsLost?: number
  packetsReceived?: number
  framesPerSecond?: number
}

interface Traffic {
  bytes: number
  timestamp: number
  lost: number
}

/** A growing figure, and by how much it grew when it last did. */
interface Counter {
  previous: number
  increase: number
}

/** What earlier reports of a stream said. */
export interface StreamTotals extends Record<Kind, Traffic> {
  received: Counter
  lost: Counter
}

export interface ReceivedStream {
  r_uid: number
  r_sid: string
  r_los: number
  r_a_br?: number
  r_v_br?: number
  r_v_fr?: number
  r_delay?: number
  audio_pkt_recv?: number
  audio_recv_pkt_lost?: number
}

/** What the sound was like, as the service's monitor reads it. Rates are kbit/s. */
export interface QualitySample {
  appid: number
  sessionid: number
  rid: number
  uid: number
  sid: string | null
  sver: string
  ip: string
  ss_id: number
  s_a_brt: number
  s_v_brt: number
  s_v_fr: number
  s_lost: number
  s_delay: number
  r_list: ReceivedStream[]
}

/** The stream that a report is about. */
export interface MeasuredStream {
  stream_id: string
  is_publisher: boolean
  /** Whose it is. */
  uid: number
  totals: StreamTotals
  send_rtt: number
  receive_rtt: number
}

export const newTotals = (): StreamTotals => ({
  audio: { bytes: 0, timestamp: 0, lost: 0 },
  video: { bytes: 0, timestamp: 0, lost: 0 },
  received: { previous: 0, increase: 0 },
  lost: { previous: 0, increase: 0 },
})

/** The bytes that went the stream's way; undefined for reports of anything else. */
export function bytesOf(report: RtpReport, isPublisher: boolean): number | undefined {
  if (report.type === 'outbound-rtp' && isPublisher) return report.bytesSent
  if (report.type === 'inbound-rtp' && !isPublisher) return report.bytesReceived
  return undefined
}

/** Tells whether the report had what the sample needs. */
export function addReport(
  sample: QualitySample,
  stream: MeasuredStream,
  report: RtpReport,
): boolean {
  const { kind, timestamp, framesPerSecond: frameRate = 0 } = report
  const bytes = bytesOf(report, stream.is_publisher)
  if (bytes === undefined || !kind || !timestamp) return false
  const lost = stream.is_publisher ? report.retransmittedPacketsSent : report.packetsLost
  const { rate, loss } = measure(stream.totals[kind], { bytes, timestamp, lost: lost ?? 0 })
  if (!stream.is_publisher) {
    count(stream.totals.received, report.packetsReceived)
    count(stream.totals.lost, report.packetsLost)
    addReceived(sample.r_list, stream, kind, { rate, loss, frameRate })
    return true
  }
  if (kind === 'audio') sample.s_a_brt = rate
  else Object.assign(sample, { s_v_brt: rate, s_v_fr: frameRate })
  Object.assign(sample, { s_lost: loss, s_delay: stream.send_rtt })
  return true
}

function measure(previous: Traffic, now: Traffic): { rate: number; loss: number } {
  const loss = Math.max(now.lost - previous.lost, 0)
  if (!now.bytes) return { rate: 0, loss }
  const bytes = now.bytes - previous.bytes
  const time = now.timestamp - previous.timestamp
  previous.bytes = Math.max(now.bytes, previous.bytes)
  previous.timestamp = Math.max(now.timestamp, previous.timestamp)
  previous.lost = now.lost || previous.lost
  return { rate: bytes > 0 && time > 0 ? Math.floor((8 * bytes) / time) : 0, loss }
}

function count(counter: Counter, value = 0) {
  counter.increase = Math.max(value - counter.previous, 0) || counter.increase
  counter.previous = value || counter.previous
}

/** The first report of a stream makes its entry, those of its other kind complete it. */
function addReceived(
  list: ReceivedStream[],
  { stream_id, uid, totals, send_rtt, receive_rtt }: MeasuredStream,
  kind: Kind,
  { rate, loss, frameRate }: { rate: number; loss: number; frameRate: number },
) {
  const packets = {
    audio_pkt_recv: totals.received.increase,
    audio_recv_pkt_lost: totals.lost.increase,
  }
  const entry = list.find(({ r_sid }) => r_sid === stream_id)
  if (!entry) {
    const rates = kind === 'audio' ? { r_a_br: rate } : { r_v_br: rate }
    const rest = kind === 'audio' ? packets : { r_v_fr: frameRate, r_delay: send_rtt }
    list.push({ r_uid: uid, ...rates, r_sid: stream_id, r_los: loss, ...rest })
    return
  }
  entry.r_los = loss || entry.r_los
  entry.r_delay = receive_rtt
  if (kind === 'audio') Object.assign(entry, packets, rate > 0 && { r_a_br: rate })
  else Object.assign(entry, rate > 0 && { r_v_br: rate }, frameRate > 0 && { r_v_fr: frameRate })
}
