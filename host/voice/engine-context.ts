/*
 * Builds the settings that an engine is initialised with, from two parts. firstContext gives those
 * that don't depend on the single connection, and engineContext spreads them and adds user,
 * channel, token and callbacks. Ids turn into BigInts on the way.
 */
import { release } from 'node:os'
import type { RtcEngineContext, VoiceEventHandler } from '#common/engines/voice'
import type { RtcInitParams } from '#common/ipc/voice'
import { getVersion } from '../config/application'
import { resource } from '../resources'
import { getSDKLogPath } from '../store/engine-folders'

const BIZ_TYPE_AUDIO_CHANNEL = 11
const BIZ_TYPE_DYNAMIC_VIDEO_LINK = 16
const AID_AUDIO_CHANNEL = '11'
const AID_DYNAMIC_LINK = '4'

/** What stays the same for the life of the process, whatever later connections ask for. */
export type FirstContext = ReturnType<typeof firstContext>

export const firstContext = ({ env, bizType }: RtcInitParams) => ({
  appVersion: getVersion(),
  appENV: env || 'Live',
  netType: 2,
  biz_type: bizType || BIZ_TYPE_AUDIO_CHANNEL,
  displayType: 0,
  cdn_url: '',
  logDir: getSDKLogPath('rtc'),
  // The engine reads files itself, and can't look into the application's archive.
  mnn_url: resource('tru_f8_w32_o24.mnn').replace(/\bapp\.asar\b/, 'app.asar.unpacked'),
})

export function engineContext(
  first: FirstContext,
  params: RtcInitParams,
  { eventHandler, token }: { eventHandler: VoiceEventHandler; token: string },
): RtcEngineContext {
  // Read from the first context, so a later bizType in params has no effect. With 16 there, appId
  // is '4' whatever the page sent; otherwise the page's own counts, and 0 gives '11'.
  const isVideo = first.biz_type === BIZ_TYPE_DYNAMIC_VIDEO_LINK
  return {
    ...first,
    eventHandler,
    token,
    appId: isVideo ? AID_DYNAMIC_LINK : String(params.appId || AID_AUDIO_CHANNEL),
    channelId: BigInt(params.channelId),
    nickName: params.userName,
    tracerId: params.trackerId,
    uid: BigInt(params.userId),
    deviceName: release(),
    role: 'default',
    rid: BigInt(params.roomId),
  }
}
