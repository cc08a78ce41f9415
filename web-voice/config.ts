import { defaults } from '#common/config/table'

/** Where the voice service answers, by the name of the environment. */
export const ZvrtcConfig = {
  /** The signal agent that is asked after all those of the schedule. */
  websock_url: {
    dev: 'wss://signal-dev.zerva.example:443/ws',
    live: 'wss://signal-live.zerva.example:443/ws',
    pre: 'wss://signal-pre.zerva.example:443/ws',
    on_line: 'wss://signal.zerva.example:443/ws',
  },
  websock_server_id: { dev: 9823, live: 432001, pre: 432001, on_line: 432001 },
  schedule_url: {
    dev: 'https://signal-dev.zerva.example:2443/schedule/zvrtc_gate_list',
    live: 'https://signal-live.zerva.example/schedule/zvrtc_gate_list',
    pre: 'https://signal-pre.zerva.example/schedule/zvrtc_gate_list',
    on_line: 'https://schedule.zerva.example/schedule/zvrtc_gate_list',
  },
  /** Signs the requests to the schedule. Nothing sends or logs it. */
  schedule_token: defaults.VOICE_SCHEDULE_SECRET,
  SDK_VERSION: 'WEB SDK 2.5.8',
}

export type VoiceEnvironment = keyof typeof ZvrtcConfig.websock_url

export interface VoiceServers {
  websock_url: string
  schedule_url: string
  schedule_token: string
}

/**
 * Has the library speak to other servers in every environment, such as those of a local platform.
 * Whoever starts it says so first.
 */
export function setVoiceServers({ websock_url, schedule_url, schedule_token }: VoiceServers) {
  for (const environment of Object.keys(ZvrtcConfig.websock_url) as VoiceEnvironment[]) {
    ZvrtcConfig.websock_url[environment] = websock_url
    ZvrtcConfig.schedule_url[environment] = schedule_url
  }
  ZvrtcConfig.schedule_token = schedule_token
}
