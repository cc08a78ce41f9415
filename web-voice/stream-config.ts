import { pickBy } from 'es-toolkit'
import type { DeepPartial } from 'pbf'
import { bytesToText } from '#common/voice/signalling/codec'
import {
  AECNewType,
  AGCNewMode,
  ANSType,
  type BaseInfo,
  BizType,
  ClientType,
  LogLevel,
  LogNameCode,
  type MediaNewConfig,
  ReportErrorCode,
  SceneNewType,
  type StreamConfigInfo,
} from '#common/voice/signalling/schema.js'
import { toJson } from './json'
import { LogReporterApi } from './log-reporter'
import { ZvrtcLogger } from './logger'
import type { RpcClient } from './signalling/rpc-client'

interface AudioConfigInfo {
  channel_count: number
  sample_rate: number
  volume: number
  /** Whether the sender keeps to one bit rate. */
  cbr: boolean
  web_audio_volume_detect_instant?: number
  web_audio_volume_detect_slow?: number
  volume_threshold?: number
}

const scenes: Partial<Record<number, SceneNewType>> = {
  1: SceneNewType.SCENE_VOICE_CHAT,
  2: SceneNewType.SCENE_MUSIC,
  3: SceneNewType.SCENE_DENOISE,
}

/**
 * How the voice service wants sound and pictures to be captured and sent. The getters give the
 * records themselves, which every answer changes.
 */
export class StreamConfig {
  readonly #webrtc_3a_switch = {
    echo_cancellation: true,
    noise_suppression: false,
    auto_gain_control: true,
  }
  readonly #audio_config_info: AudioConfigInfo = {
    channel_count: 2,
    sample_rate: 48_000,
    volume: 1,
    cbr: false,
  }
  readonly #webrtc_process_config_info = { voice_detection: false }
  readonly #video_config_info = {
    width: null as number | null,
    height: null as number | null,
    frame_rate: null as number | null,
    video_bit_rate: null as number | null,
    min_video_bit_rate: null as number | null,
    max_video_bit_rate: null as number | null,
  }
  /** The one that was asked for last. */
  #audio_mode: number | undefined

  constructor(
    private readonly websock_client: RpcClient,
    private readonly base_info: DeepPartial<BaseInfo>,
    private readonly is_audio_input_output_diff: boolean,
  ) {}

  get_webrtc_3a_switch = () => this.#webrtc_3a_switch
  get_audio_config_info = () => this.#audio_config_info
  get_webrtc_process_config_info = () => this.#webrtc_process_config_info
  get_video_config_info = () => this.#video_config_info

  /** Calls back only once a configuration has come. */
  query_stream_config(callback?: () => void): void {
    const request = {
      role: 'link_mic_anchor',
      platform: ClientType.CT_WEB,
      base_info: this.base_info,
      user_context: { is_audio_in_out_device_diff: this.is_audio_input_output_diff },
    }
    ZvrtcLogger.log('query_stream_config_request : ', request)
    this.websock_client.query_stream_config(request, (answer, isTimeout) => {
      const { stream_config_info } = answer
      this.#report('query_stream_config', request, answer, !stream_config_info, isTimeout)
      if (!stream_config_info) return
      this.#takeStreamConfig(stream_config_info)
      callback?.()
    })
  }

  /** Calls back in any case: without an answer the mode has settings of its own. */
  query_new_media_config(audio_mode: number, callback?: () => void): void {
    const request = {
      base_info: this.base_info,
      scene: scenes[audio_mode] ?? SceneNewType.SCENE_UNKNOW,
    }
    ZvrtcLogger.log('query_new_media_config_request : ', request)
    this.#audio_mode = audio_mode
    this.websock_client.query_new_media_config(request, (answer, isTimeout) => {
      const { result, error_msg, config } = answer
      this.#report('query_new_media_config', request, answer, !config, isTimeout)
      if (result) {
        const text = bytesToText(error_msg)
        ZvrtcLogger.log('query_new_media_config fail, error_msg : ', text)
      }
      // An answer about an earlier choice comes too late.
      const isCurrent = audio_mode === this.#audio_mode
      if (isCurrent && config && !result) this.#takeMediaConfig(config)
      else if (isCurrent && request.scene) this.#set_defualt_config()
      callback?.()
    })
  }

  #takeStreamConfig(info: StreamConfigInfo) {
    ZvrtcLogger.log('stream_config_info : ', info)
    // The media configuration alone decides about an audio channel.
    if (this.base_info.biz_type !== BizType.BIZ_TYPE_AUDIO_CHANNEL) {
      this.#webrtc_3a_switch.auto_gain_control = info.audio_agc === 1
      this.#webrtc_3a_switch.echo_cancellation = info.audio_aec === 1
      this.#webrtc_3a_switch.noise_suppression = info.audio_ans === 1
    }
    takeValues(this.#video_config_info, {
      width: info.video_width,
      height: info.video_height,
      frame_rate: info.video_frame_rate,
      video_bit_rate: info.video_bit_rate,
      min_video_bit_rate: info.video_rate_low,
      max_video_bit_rate: info.video_rate_high,
    })
    takeValues(this.#audio_config_info, {
      cbr: info.audio_scene !== 0,
      ...info.media_config_info?.audio_config_info,
    })
    takeValues(this.#webrtc_process_config_info, {
      ...info.webrtc_config_info?.webrtc_process_config_info,
    })
    ZvrtcLogger.log('webrtc_3a_switch : ', this.#webrtc_3a_switch)
    ZvrtcLogger.log('audio_config_info : ', this.#audio_config_info)
    ZvrtcLogger.log('webrtc_process_config_info : ', this.#webrtc_process_config_info)
  }

  #takeMediaConfig(config: MediaNewConfig) {
    ZvrtcLogger.log('new_media_config : ', config)
    const { agc, aec, ans } = config
    this.#webrtc_3a_switch.auto_gain_control = agc?.agc_mode === AGCNewMode.AGC_NEW_WEBRTC
    this.#webrtc_3a_switch.echo_cancellation = aec?.aec_type === AECNewType.AEC_NEW_WEBRTC
    this.#webrtc_3a_switch.noise_suppression = ans?.ans_type === ANSType.ANS_WEBRTC
    ZvrtcLogger.log('webrtc_3a_switch : ', this.#webrtc_3a_switch)
  }

  #set_defualt_config() {
    this.#webrtc_3a_switch.echo_cancellation = true
    this.#webrtc_3a_switch.noise_suppression = false
    this.#webrtc_3a_switch.auto_gain_control = false
    ZvrtcLogger.log('set_defualt_config : ', this.#webrtc_3a_switch)
  }

  #report(name: string, request: object, answer: object, isFailed: boolean, isTimeout: boolean) {
    ZvrtcLogger.log(`${name}_request : `, request)
    ZvrtcLogger.log(`${name}_resp : `, answer)
    const text = `${name}_request : ${toJson(request)}, ${name}_resp : ${toJson(answer)}`
    const level = isFailed ? LogLevel.LOG_ERROR : LogLevel.LOG_NORMAL
    LogReporterApi.report_log(text, LogNameCode.L_CODE_SET_BIZ, level)
    if (!isFailed) return
    const [code, error] = isTimeout
      ? ([ReportErrorCode.ET_SDK_SET_BIZ_TYPE_TIMEOUT, 'sdk_set_biz_type_timeout'] as const)
      : ([ReportErrorCode.ET_SDK_SET_BIZ_TYPE_SEND_ERR, 'sdk_set_biz_type_send_err'] as const)
    LogReporterApi.report_error_code(this.base_info, code, error)
  }
}

/** What is 0, false or missing leaves the record as it was. */
function takeValues<Info extends object>(info: Info, given: Partial<Info>) {
  Object.assign(info, pickBy(given, Boolean))
}
