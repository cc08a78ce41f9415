import { AppID, BizType } from '#common/voice/signalling/schema.js'
import { setVoiceServers, type VoiceEnvironment, type VoiceServers } from './config'
import { ZvrtcLogger } from './logger'
import type { StreamSpec } from './media/constraints'
import type { ZvrtcStream } from './media/stream'
import { RuvovOrorarApi } from './ruvov-ororar-api'

interface ClientOptions {
  env?: VoiceEnvironment
  /** In place of the environment's own. */
  servers?: VoiceServers
}

/** Where a page gets its voice client, and what that client's `init` takes. */
export class ZvrtcSDKApi {
  static readonly AppId = {
    AID_MIN: AppID.AID_MIN,
    AID_VIDEO_LINK: AppID.AID_VIDEO_LINK,
    AID_NOBLE_LINK: AppID.AID_NOBLE_LINK,
    AID_AUDIO_LINK: AppID.AID_AUDIO_LINK,
    AID_DYNAMIC_LINK: AppID.AID_DYNAMIC_LINK,
    AID_CLOUD_GAME: AppID.AID_CLOUD_GAME,
    AID_CLOUD_BEAUTIFIER: AppID.AID_CLOUD_BEAUTIFIER,
    AID_WEB_LIVE: AppID.AID_WEB_LIVE,
    AID_MINI_GAME: AppID.AID_MINI_GAME,
    AID_AUDIO_CHANNEL: AppID.AID_AUDIO_CHANNEL,
    AID_REMOTE_CONTROL: AppID.AID_REMOTE_CONTROL,
  } as const

  static readonly BizType = {
    BIZ_TYPE_NORMAL: BizType.BIZ_TYPE_NORMAL,
    BIZ_TYPE_LIVE: BizType.BIZ_TYPE_LIVE,
    BIZ_TYPE_TWO_LINK: BizType.BIZ_TYPE_TWO_LINK,
    BIZ_TYPE_NOBLE_LINK: BizType.BIZ_TYPE_NOBLE_LINK,
    BIZ_TYPE_AUDIO_LINK: BizType.BIZ_TYPE_AUDIO_LINK,
    BIZ_TYPE_AUDIO_CHANNEL: BizType.BIZ_TYPE_AUDIO_CHANNEL,
    BIZ_TYPE_REMOTE_CONTROL: BizType.BIZ_TYPE_REMOTE_CONTROL,
    BIZ_TYPE_DYNAMIC_VIDEO_LINK: BizType.BIZ_TYPE_DYNAMIC_VIDEO_LINK,
    BIZ_TYPE_CLOUD_GAME: BizType.BIZ_TYPE_CLOUD_GAME,
    BIZ_TYPE_BEAUTIFIER: BizType.BIZ_TYPE_BEAUTIFIER,
    BIZ_TYPE_WEB_LIVE: BizType.BIZ_TYPE_RTC_LIVE,
    BIZ_TYPE_MINI_GAME: BizType.BIZ_TYPE_MINI_GAME,
  } as const

  /** The last that was made. */
  static #client: RuvovOrorarApi | undefined

  static createClient({ env, servers }: ClientOptions): RuvovOrorarApi {
    if (servers) setVoiceServers(servers)
    const client = new RuvovOrorarApi()
    client.createClient(env)
    ZvrtcLogger.init(env ?? 'live')
    ZvrtcSDKApi.#client = client
    return client
  }

  static createStream(spec: StreamSpec): ZvrtcStream {
    if (ZvrtcSDKApi.#client) return ZvrtcSDKApi.#client.createStream(spec)
    throw new Error('There is no voice client yet: createClient makes one')
  }

  /** @offered */
  static setLogSwitch(isOn: boolean): void {
    ZvrtcLogger.set_log_switch(isOn)
  }

  /** Does nothing. */
  static version(): void {}

  /**
   * Does nothing.
   * @offered
   */
  getDevices(): void {}
}
