import type { DeepPartial } from 'pbf'
import {
  type BaseInfo,
  ReportErrorCode,
  type WebRtcSignal,
  WebrtcSignalingType,
} from '#common/voice/signalling/schema.js'
import { toJson } from '../json'
import { LogReporterApi } from '../log-reporter'
import type { RpcClient } from '../signalling/rpc-client'

/** What can go to the voice service by itself, and what is reported where it isn't taken. */
const SIGNALS = {
  sdp: {
    type: WebrtcSignalingType.ST_SDP_OFFER,
    timeout: [ReportErrorCode.ET_SDK_SEND_OFFER_TIMEOUT, 'sdk_send_offer_timeout'],
    refusal: [ReportErrorCode.ET_SDK_SEND_OFFER_SEND_ERR, 'sdk_send_offer_send_err'],
  },
  ice: {
    type: WebrtcSignalingType.ST_ICE_CANDIDATE,
    timeout: [ReportErrorCode.ET_SDK_SEND_ICE_CANDIDATE_TIMEOUT, 'sdk_send_ice_candidate_timeout'],
    refusal: [
      ReportErrorCode.ET_SDK_SEND_ICE_CANDIDATE_SEND_ERR,
      'sdk_send_ice_candidate_send_err',
    ],
  },
} as const

interface Signal extends Omit<WebRtcSignal, 'type' | 'base_info'> {
  base_info: DeepPartial<BaseInfo>
}

/** Sends an offer or a candidate apart from publishing and subscribing, and tells how that went. */
export function sendSignal(
  client: RpcClient,
  stream_server_id: number,
  name: keyof typeof SIGNALS,
  signal: Signal,
  report: (text: string, isFailed: boolean) => void,
): void {
  const { type, timeout, refusal } = SIGNALS[name]
  const request = { type, ...signal }
  client.webrtc_signal(stream_server_id, request, (answer, isLate) => {
    const failure = isLate ? timeout : answer.result ? refusal : undefined
    if (failure) {
      const [code, text] = failure
      LogReporterApi.report_error_code(signal.base_info, code, text, signal.stream_id)
    }
    const text = `, send_${name}_request : ${toJson(request)}, send_${name}_resp : ${toJson(answer)}`
    report(text, !!failure)
  })
}
