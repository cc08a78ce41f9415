import { expect, test } from 'vitest'
import { RpcClient } from '../signalling/rpc-client'
import { StreamConfig } from '../stream-config'
import { get_constraints } from './constraints'

const nothingChosen = {
  audio_source: null,
  video_source: null,
  width: null,
  height: null,
  frame_rate: null,
}

test('the user chooses the devices and a size, the voice service the rest', () => {
  const both = { audio: true, video: true }
  const plain = get_constraints(both, nothingChosen, undefined)
  expect(plain).toEqual({
    audio: {
      echoCancellation: true,
      noiseSuppression: false,
      autoGainControl: true,
      channelCount: 2,
      volume: 1,
      sampleRate: 48_000,
    },
    video: { width: {}, height: {}, frameRate: {} },
  })

  const config = new StreamConfig(new RpcClient(), {}, false)
  Object.assign(config.get_webrtc_3a_switch(), { noise_suppression: true })
  Object.assign(config.get_audio_config_info(), { channel_count: 1 })
  Object.assign(config.get_video_config_info(), { width: 1280, height: 720, frame_rate: 0 })
  const choice = {
    ...nothingChosen,
    audio_source: 'microphone',
    video_source: 'camera',
    width: 640,
  }
  expect(get_constraints(both, choice, config)).toEqual({
    audio: {
      ...(plain.audio || {}),
      noiseSuppression: true,
      channelCount: 1,
      deviceId: { exact: 'microphone' },
    },
    video: {
      width: { exact: 640 },
      height: { exact: 720 },
      frameRate: {},
      deviceId: { exact: 'camera' },
    },
  })
  expect(get_constraints({ audio: false, video: false }, choice, config)).toEqual({
    audio: false,
    video: false,
  })
})
