/*
 * Binds the page's voice requests to one ZvRTCIpc. The values of a request are checked against a
 * valibot shape; the handler then turns to rtc itself for the course of a connection, or to the
 * current connection's engine for devices, volumes and sound. RTC_INIT has to come first: without
 * a connection, requests that need one answer null, false or undefined instead of failing.
 */
import * as v from 'valibot'
import { STREAM_CONTROL_TYPE, type VoiceEngine } from '#common/engines/voice'
import type { HostCalls } from '#common/ipc/host-channels'
import { RTCIpcEvents, type VoiceCalls } from '#common/ipc/voice'
import { answer } from '../ipc/answer'
import { checkedRequest } from '../ipc/checked-request'
import type { BaseWindow } from '../windows/base-window'
import { findDevice } from './find-device'
import type { ZvRTCIpc } from './zv-rtc-ipc'

/**
 * Ids become BigInts further on, and BigInt throws on a fraction. 7100004 passes, 1.5 is refused
 * here, and so is a number too large to be held exactly.
 */
const id = v.pipe(v.number(), v.safeInteger())
/**
 * What the page leaves out becomes '' or 0, which the engine's context treats as not given: an
 * appId of 0 ends up as '11'. A null is refused, since v.optional only lets undefined through.
 */
const text = v.optional(v.string(), '')
const number = v.optional(v.number(), 0)
const initParams = v.object({
  channelId: id,
  userId: id,
  userName: text,
  roomId: id,
  trackerId: text,
  did: text,
  token: text,
  audioVolumeInterval: number,
  audioChannelMicDetectInterval: number,
  audioMode: number,
  appId: number,
  bizType: number,
  env: text,
})

const nothing = v.tuple([])
const oneNumber = v.tuple([v.number()])
const device = v.tuple([v.object({ deviceName: v.string() })])

const UNMUTED_VOLUME = 50

/** `followPage` is told whose page begins a connection. */
export function answerRequests(rtc: ZvRTCIpc, followPage: (window: BaseWindow) => void) {
  const { library } = rtc
  // Looks the connection up at the moment of the request, so that nothing reaches the engine of a
  // connection that was left. The null tells the page that there was none.
  const withEngine = <Value>(task: (engine: VoiceEngine) => Value): Value | null =>
    rtc.connection ? task(rtc.connection.engine) : null

  // The page is made known before the connection begins, so that its first events already have a
  // receiver.
  ipcOnInvoke(RTCIpcEvents.RTC_INIT, v.tuple([initParams]), ([params], window) => {
    followPage(window)
    return rtc.init(params)
  })
  ipcOnInvoke(
    RTCIpcEvents.RTC_STREAM_INIT,
    v.tuple([v.object({ audio: v.boolean(), video: v.boolean() })]),
    ([kinds]) => rtc.initStream(kinds),
  )
  ipcOnInvoke(
    RTCIpcEvents.RTC_JOIN_CHANNEL,
    v.tuple([v.object({ channelId: id, userId: id, joinMode: number })]),
    ([request]) => rtc.connection?.join(request) ?? null,
  )
  // A code that is left out stays undefined here, and 80001 is what the engine then gets. The
  // answer doesn't wait until the engine has left; a following RTC_INIT does.
  ipcOnInvoke(
    RTCIpcEvents.RTC_LEAVE_CHANNEL,
    v.tuple([text, v.optional(v.number())]),
    ([reason, code]) => {
      rtc.leave(reason, code)
      return true as const
    },
  )
  ipcOnInvoke(RTCIpcEvents.RTC_REJOIN_CHANNEL, nothing, () => rtc.connection?.rejoin() ?? null)
  // True from RTC_INIT on, whether or not a join has succeeded yet.
  ipcOnInvoke(RTCIpcEvents.RTC_CHECK_IS_CONNECTING, nothing, () => rtc.connection !== undefined)

  ipcOnInvoke(RTCIpcEvents.RTC_TOGGLE_PUBLISH_STREAM, v.tuple([v.boolean()]), ([publish]) =>
    rtc.togglePublish(publish),
  )
  ipcOnInvoke(RTCIpcEvents.RTC_PUBLISH_STREAM, nothing, () => {
    // A userId of 0 counts as no user, just like a missing connection.
    const uid = rtc.connection?.params.userId
    if (!uid) return false
    withEngine((engine) => engine.StreamControl(STREAM_CONTROL_TYPE.PUBLISH_STREAM, BigInt(uid)))
    return true
  })
  // The result only says whether there was a connection. What the service made of it comes later,
  // as the event on_mute_audio_resp.
  ipcOnInvoke(RTCIpcEvents.RTC_MUTE_VOICE, nothing, () => {
    rtc.connection?.mute()
    return rtc.connection !== undefined
  })
  ipcOnInvoke(RTCIpcEvents.RTC_UNMUTE_VOICE, nothing, () => {
    rtc.connection?.unmute()
    return rtc.connection !== undefined
  })
  ipcOnInvoke(RTCIpcEvents.RTC_MUTE_LOCAL_AUDIO_STREAM, v.tuple([v.boolean()]), ([mute]) =>
    withEngine((engine) => engine.muteLocalAudioStream(mute)),
  )

  // The page sends the browser's label, such as "Mic 2 (1234:abcd)", and the engine wants its own
  // name, "Mic 2". The devices are listed anew for each request. An empty or unknown label chooses
  // the default device and still answers true.
  ipcOnInvoke(RTCIpcEvents.RTC_SET_INPUT_DEVICE, device, ([{ deviceName }]) =>
    withEngine((engine) => {
      const name = findDevice(Object.values(library.getAudioRecordDevices()), deviceName)
      if (name === undefined) engine.SetDefaultRecoderDevice()
      else engine.SetRecoderDevice(name)
      return true as const
    }),
  )
  ipcOnInvoke(RTCIpcEvents.RTC_SET_OUTPUT_DEVICE, device, ([{ deviceName }]) =>
    withEngine((engine) => {
      const name = findDevice(Object.values(library.getAudioPlayerDevices()), deviceName)
      if (name === undefined) engine.SetDefaultPlayDevice()
      else engine.SetPlayDevice(name)
      return true as const
    }),
  )
  ipcOnInvoke(RTCIpcEvents.RTC_SET_DEFAULT_INPUT_DEVICE, nothing, () =>
    withEngine((engine) => engine.SetDefaultRecoderDevice()),
  )
  ipcOnInvoke(RTCIpcEvents.RTC_SET_DEFAULT_OUTPUT_DEVICE, nothing, () =>
    withEngine((engine) => engine.SetDefaultPlayDevice()),
  )

  ipcOnInvoke(RTCIpcEvents.RTC_SET_MICROPHONE_VOLUME, oneNumber, ([volume]) =>
    withEngine((engine) => engine.SetMicVol(volume)),
  )
  ipcOnInvoke(RTCIpcEvents.RTC_SET_AUDIO_VOLUME, oneNumber, ([volume]) =>
    withEngine((engine) => engine.SetSpeakerVol(volume)),
  )
  // Muting is a speaker volume of 0, and the volume before it isn't kept here. The page has to
  // send it along when it unmutes, or gets UNMUTED_VOLUME.
  ipcOnInvoke(RTCIpcEvents.RTC_MUTE_CHANNEL, nothing, () =>
    withEngine((engine) => engine.SetSpeakerVol(0)),
  )
  ipcOnInvoke(
    RTCIpcEvents.RTC_UNMUTE_CHANNEL,
    v.tuple([v.optional(v.number(), UNMUTED_VOLUME)]),
    ([volume]) => withEngine((engine) => engine.SetSpeakerVol(volume)),
  )
  ipcOnInvoke(
    RTCIpcEvents.RTC_SET_REMOTE_USER_AUDIO_VOLUME,
    v.tuple([id, v.number()]),
    ([uid, volume]) => withEngine((engine) => engine.setRemoteUserVols({ [uid]: volume })),
  )
  // Without a connection this answers undefined, not the null of withEngine.
  ipcOnInvoke(RTCIpcEvents.RTC_GET_REMOTE_USER_AUDIO_VOLUME, v.tuple([id]), ([uid]) =>
    rtc.connection?.engine.getRemoteUserVols(BigInt(uid)),
  )
  ipcOnInvoke(RTCIpcEvents.RTC_SET_AUDIO_MODE, oneNumber, ([mode]) =>
    rtc.connection?.engine.setAudioProcessMode(mode),
  )
}

/** Answers the main window's page. */
function ipcOnInvoke<Channel extends keyof VoiceCalls, Values>(
  channel: Channel,
  shape: v.GenericSchema<unknown, Values>,
  handler: (
    values: Values,
    window: BaseWindow,
  ) => ReturnType<VoiceCalls[Channel]> | Promise<ReturnType<VoiceCalls[Channel]>>,
) {
  // The values are gathered into one array, so each shape above is a tuple, even for one value or
  // none.
  answer(channel, (caller, ...values: unknown[]) => {
    if (caller.name !== 'mainWindow') throw new Error(`"${channel}" is for the main window only`)
    return handler(checkedRequest(shape, values), caller) as ReturnType<HostCalls[Channel]>
  })
}
