import { bytesToText, textToBytes } from '#common/voice/signalling/codec'
import {
  AECNewType,
  AGCNewMode,
  ANSType,
  readQueryNewMediaConfigReq,
  readQueryStreamConfigReq,
  readReportLinkJournalReq,
  readReportLinkKeyEventReq,
  readReportLinkLogReq,
  readReportSdkDataReq,
  readZvrtcGateListRequest,
  SceneNewType,
  writeQueryNewMediaConfigRes,
  writeQueryStreamConfigRes,
  writeVersionResponse,
  writeZvrtcGateListResponse,
} from '#common/voice/signalling/schema.js'
import type { Platform } from '../hosts'
import { listGates, streamServerIds } from './schedule'

const SCHEDULES = [831000]
const CONFIGURATIONS = [797000]
const LOGS = [807000]
const MONITORS = [815000]

const { SCENE_MUSIC, SCENE_DENOISE } = SceneNewType

/** What clients ask and report beside the rooms. */
export function answerSettingsMethods(platform: Platform): void {
  const { signalAgents: agents } = platform

  agents.answer('BuiltinService.Version', {
    servers: streamServerIds,
    read: () => ({}),
    write: writeVersionResponse,
    answer: () => ({ version: '1.0.0' }),
  })

  agents.answer('zv_stream_gate.link_mic_schedule.LinkMicSchedule.zvrtc_gate_list', {
    servers: SCHEDULES,
    read: readZvrtcGateListRequest,
    write: writeZvrtcGateListResponse,
    answer({ token, ...request }) {
      const gates = listGates(platform, { ...request, token: bytesToText(token) })
      return { ...gates, clientip: textToBytes(gates.clientip ?? '') }
    },
  })

  agents.answer('zv_stream_gate.streamconfig.StreamConfig.query_config_data', {
    servers: CONFIGURATIONS,
    read: readQueryStreamConfigReq,
    write: writeQueryStreamConfigRes,
    answer: () => ({ stream_config_info: { audio_agc: 1, audio_aec: 1, audio_ans: 1 } }),
  })

  agents.answer('zv_stream_gate.streamconfig.StreamConfig.query_new_media_config', {
    servers: CONFIGURATIONS,
    read: readQueryNewMediaConfigReq,
    write: writeQueryNewMediaConfigRes,
    answer: ({ scene }) => ({
      config: {
        aec: { aec_type: AECNewType.AEC_NEW_WEBRTC },
        agc: {
          agc_mode: scene === SCENE_MUSIC ? AGCNewMode.AGC_NEW_NONE : AGCNewMode.AGC_NEW_WEBRTC,
        },
        ans: { ans_type: scene === SCENE_DENOISE ? ANSType.ANS_WEBRTC : ANSType.ANS_NONE },
      },
    }),
  })

  // Nobody reads reports here.
  const answer = () => {}
  agents.answer('zv_stream_gate.rtclog.RtcLog.report_link_log', {
    servers: LOGS,
    read: readReportLinkLogReq,
    answer,
  })
  const monitor = 'zv_stream_gate.rtcmonitorcollect.RtcMonitorCollect'
  const reports = {
    report_link_key_event: readReportLinkKeyEventReq,
    report_link_journal: readReportLinkJournalReq,
    report_sdk_data: readReportSdkDataReq,
  }
  for (const [name, read] of Object.entries(reports)) {
    agents.answer(`${monitor}.${name}`, { servers: MONITORS, read, answer })
  }
}
