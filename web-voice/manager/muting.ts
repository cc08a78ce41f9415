import { MuteEventType } from '#common/voice/signalling/schema.js'
import { ZvrtcLogger } from '../logger'
import type { Manager } from './manager'
import { mute, unmute } from './requests'
import { askForMute, askForUnmute, muteAnswered, unmuteAnswered } from './rules/voice-mute'
import { isAudioChannel } from './state'
import { start_detect_audio_input_timer } from './voice-detection'

/** What listeners get as the result where nobody answers. */
export const NO_ANSWER = 10

/** The service stops passing the user's sound on. Only audio channels have that. */
export async function mute_voice(manager: Manager): Promise<void> {
  const { state, events } = manager
  if (!isConnected(manager)) return
  ZvrtcLogger.log('mute_voice')
  if (!askForMute(state.mute)) {
    ZvrtcLogger.log('is in mute, ignore this mute request')
    return
  }
  const { answer, isError, isTimeout } = await mute(manager, messageOf(manager))
  muteAnswered(state.mute, !isError)
  events.call('mute-voice-response', { result: isTimeout ? NO_ANSWER : answer.result })
}

export async function unmute_voice(manager: Manager): Promise<void> {
  const { state, events } = manager
  if (!isConnected(manager)) return
  ZvrtcLogger.log('unmute_voice')
  if (!askForUnmute(state.mute)) {
    ZvrtcLogger.log('is waiting unmute res, ignore this unmute request')
    return
  }
  const { answer, isError, isTimeout } = await unmute(manager, messageOf(manager))
  if (state.is_closed) return
  if (!isError && state.need_start_audio_input_detect) {
    state.need_start_audio_input_detect = false
    start_detect_audio_input_timer(manager)
  }
  const { counts, asksAgain } = unmuteAnswered(state.mute)
  if (!counts) {
    ZvrtcLogger.log('is in mute, ignore')
    return
  }
  events.call('unmute-voice-response', { result: isTimeout ? NO_ANSWER : answer.result })
  if (!asksAgain) return
  ZvrtcLogger.log('send unmute voice reqest again')
  await unmute_voice(manager)
}

function isConnected({ state, websock_client }: Manager) {
  if (!websock_client) ZvrtcLogger.log('websock client is null')
  return websock_client && !state.is_closed && isAudioChannel(state)
}

function messageOf({ state, base_info }: Manager) {
  const stream_id = state.publish_stream_id ?? ''
  return { base_info, stream_id, target: base_info, type: MuteEventType.MuteAudio }
}
