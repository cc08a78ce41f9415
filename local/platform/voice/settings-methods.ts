/*
 * Registers, on the platform's signal agents, the calls that have nothing to do with a particular
 * room: version, agent list, audio settings and reports. Each registration ties a method to the
 * server ids it is answered for, a reader for the request and, where there is something to send
 * back, a writer for the response. The agent list comes from `listGates` and the media
 * configuration depends on the requested scene; the other replies are constant or empty.
 */
import { bytesToText, textToBytes } from '#common/voice/signalling/codec'
import { METHODS } from '#common/voice/signalling/methods'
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

  agents.answer(METHODS.version, {
    servers: streamServerIds,
    // The reply depends on nothing in the request, so its bytes are left undecoded.
    read: () => ({}),
    write: writeVersionResponse,
    answer: () => ({ version: '1.0.0' }),
  })

  agents.answer(METHODS.zvrtc_gate_list, {
    servers: SCHEDULES,
    read: readZvrtcGateListRequest,
    write: writeZvrtcGateListResponse,
    answer({ token, ...request }) {
      // The token arrives as bytes, while `listGates` compares it with a lower-case hex digest, so
      // it has to become text first or no signature would match.
      const gates = listGates(platform, { ...request, token: bytesToText(token) })
      // A refused request yields only `result`, without `clientip`; the fallback gives
      // `textToBytes` a string in that case too.
      return { ...gates, clientip: textToBytes(gates.clientip ?? '') }
    },
  })

  agents.answer(METHODS.query_config_data, {
    servers: CONFIGURATIONS,
    read: readQueryStreamConfigReq,
    write: writeQueryStreamConfigRes,
    answer: () => ({ stream_config_info: { audio_agc: 1, audio_aec: 1, audio_ans: 1 } }),
  })

  agents.answer(METHODS.query_new_media_config, {
    servers: CONFIGURATIONS,
    read: readQueryNewMediaConfigReq,
    write: writeQueryNewMediaConfigRes,
    // Music turns gain control off and the denoise scene turns noise suppression on. Any other
    // scene gets gain control without suppression; echo cancellation is the same for all.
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
  const { report_link_log, report_link_key_event, report_link_journal, report_sdk_data } = METHODS
  // The report registrations have no `write`, as the shared `answer` returns nothing to encode.
  agents.answer(report_link_log, { servers: LOGS, read: readReportLinkLogReq, answer })
  agents.answer(report_link_key_event, {
    servers: MONITORS,
    read: readReportLinkKeyEventReq,
    answer,
  })
  agents.answer(report_link_journal, { servers: MONITORS, read: readReportLinkJournalReq, answer })
  agents.answer(report_sdk_data, { servers: MONITORS, read: readReportSdkDataReq, answer })
}
