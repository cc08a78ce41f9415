import type { BaseInfo } from '#common/voice/signalling/schema.js'
import type { VoiceEnvironment } from '../config'
import { CallbackSlots } from '../media/callbacks'
import { RTC_PLAYER_TYPE } from '../media/player'
import type { ZvrtcVadSate } from '../media/voice-activity'
import type { RpcClient } from '../signalling/rpc-client'
import type { StreamConfig } from '../stream-config'
import { generate_base_info } from './base-info'
import type { ClientEvents } from './events'
import { newState } from './state'
import { Timers } from './timers'

/**
 * One stay of a user in one channel. What it can do stands in the files beside this one: each
 * operation takes the manager as its first argument.
 */
export class Manager {
  static readonly RTC_PLAYER_TYPE = RTC_PLAYER_TYPE

  readonly state
  readonly events = new CallbackSlots<ClientEvents>()
  readonly timers = new Timers()
  websock_client: RpcClient | null = null
  stream_config_parser?: StreamConfig
  vad_state: ZvrtcVadSate | null = null

  constructor(env: VoiceEnvironment = 'live') {
    this.state = newState(env)
  }

  get base_info(): BaseInfo {
    return generate_base_info(this.state, this.websock_client?.get_signalagent_ids() ?? [])
  }
}
