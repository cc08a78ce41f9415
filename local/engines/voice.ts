/*
 * Gives the host a voice engine where the environment names both a folder and the voice servers,
 * and undefined otherwise.
 */
import type { VoiceLibrary } from '#common/engines/voice'
import { devices, Engine } from './voice/engine'

export const createZervaRtcEngine: VoiceLibrary['createZervaRtcEngine'] = () => {
  const { ZV_LOCAL_ENGINES: folder, ZV_LOCAL_VOICE: servers } = process.env
  // The servers come as JSON text; text that doesn't parse throws here instead of giving
  // undefined.
  return folder && servers ? new Engine(JSON.parse(servers), folder) : undefined
}

export const destroyZervaRtcEngine: VoiceLibrary['destroyZervaRtcEngine'] = (engine) =>
  engine.destroy(true)

export const getZervaRtcVersin = () => 'local'
/**
 * Looked up at each call, because the engine replaces the whole list when the page reports its
 * devices; a reference kept from earlier would go stale.
 */
export const getAudioRecordDevices = () => devices.microphones
export const getAudioPlayerDevices = () => devices.speakers
export function InitRtc() {}
export function UninitRtc() {}
