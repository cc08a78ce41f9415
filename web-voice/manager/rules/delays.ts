import { ZvrtcDefine } from '#common/voice/errors'
import type { SendDelay } from '../events'

/** Of one way, in milliseconds; -1 until measured. */
export interface Delays {
  send_rtt: number
  stream_receive_rtt_map: Map<string, number>
}

/** What the browser tells of a pair of candidates. Its times are seconds. */
export interface CandidatePair {
  type: string
  state?: string
  currentRoundTripTime?: number
  totalRoundTripTime?: number
  responsesReceived?: number
}

const { CAN_NOT_GET_DELAY, NORMAL_DELAY } = ZvrtcDefine.SendDelayStatus

export const newDelays = (): Delays => ({ send_rtt: -1, stream_receive_rtt_map: new Map() })

/** Undefined where the report tells none. */
export function oneWayDelay(report: CandidatePair): number | undefined {
  const { currentRoundTripTime, totalRoundTripTime = 0, responsesReceived } = report
  if (report.type !== 'candidate-pair' || report.state !== 'succeeded') return undefined
  if (!currentRoundTripTime) return undefined
  const latest = Math.trunc((1000 * currentRoundTripTime) / 2)
  if (latest || !responsesReceived) return latest || 1
  return Math.trunc((1000 * totalRoundTripTime) / (2 * responsesReceived)) || 1
}

/** Whoever has no microphone is told how long the others take to reach him. */
export function sendDelay(
  { send_rtt, stream_receive_rtt_map }: Delays,
  hasInput: boolean,
): SendDelay {
  if (!hasInput) return { status: NORMAL_DELAY, send_rtt: meanDelay(stream_receive_rtt_map) ?? 0 }
  return { status: send_rtt === -1 ? CAN_NOT_GET_DELAY : NORMAL_DELAY, send_rtt }
}

/** Undefined where none is measured. */
export function meanDelay(delays: Map<string, number>): number | undefined {
  const measured = [...delays.values()].filter((delay) => delay > 0)
  if (!measured.length) return undefined
  return Math.trunc(measured.reduce((sum, delay) => sum + delay) / measured.length)
}
