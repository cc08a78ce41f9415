/*
 * Checks how answers from the service change the audio, video and processing settings that
 * `StreamConfig` hands out. A real `RpcClient` has its two configuration queries replaced by
 * functions that answer from given data, and the tests read the settings back through the getters.
 * The cases cover full, empty, rejected, missing and late answers.
 */
import type { DeepPartial } from 'pbf'
import { expect, test, vi } from 'vitest'
import { decode, encode } from '#common/voice/signalling/codec'
import {
  type QueryNewMediaConfigRes,
  type QueryStreamConfigRes,
  readQueryNewMediaConfigRes,
  readQueryStreamConfigRes,
  type SceneNewType,
  writeQueryNewMediaConfigRes,
  writeQueryStreamConfigRes,
} from '#common/voice/signalling/schema.js'
import { RpcClient } from './signalling/rpc-client'
import { StreamConfig } from './stream-config'

const AUDIO_CHANNEL = 11

/** As the service answers, each time in the same way; without an answer time runs out. */
function configure(
  biz_type: number,
  answers: {
    /**
     * Left out, the query counts as timed out; given as `{}`, it is an answer in time that holds
     * nothing.
     */
    stream?: DeepPartial<QueryStreamConfigRes>
    media?: DeepPartial<QueryNewMediaConfigRes>
  } = {},
) {
  const { stream, media } = answers
  const scenes: (SceneNewType | undefined)[] = []
  // The queries are fields of the instance, so assigning over them is enough and no socket is
  // needed.
  const client = Object.assign(new RpcClient(), {
    query_stream_config: ((_, cb) => {
      // Writing and reading again gives `StreamConfig` a decoded message, as from the wire, and
      // not the literal of the test. For a timeout this is an empty message with the flag true,
      // just as `RpcConnection` delivers it.
      const bytes = encode(writeQueryStreamConfigRes, stream ?? {})
      cb?.(decode(readQueryStreamConfigRes, bytes), !stream)
    }) satisfies RpcClient['query_stream_config'],
    query_new_media_config: (({ scene }, cb) => {
      scenes.push(scene)
      const bytes = encode(writeQueryNewMediaConfigRes, media ?? {})
      cb?.(decode(readQueryNewMediaConfigRes, bytes), !media)
    }) satisfies RpcClient['query_new_media_config'],
  })
  return { config: new StreamConfig(client, { biz_type }, false), scenes }
}

test('Only what the service names changes the configuration', () => {
  const stream_config_info = {
    audio_agc: 2,
    audio_aec: 1,
    audio_ans: 1,
    video_width: 640,
    video_rate_high: 900,
    audio_scene: 3,
    media_config_info: { audio_config_info: { sample_rate: 44_100, volume_threshold: 0.5 } },
    webrtc_config_info: { webrtc_process_config_info: { voice_detection: true } },
  }
  const { config } = configure(8, { stream: { stream_config_info } })
  // Fetched before the query on purpose: the new values must show up in these same objects, so
  // whoever holds one sees the change.
  const records = [config.get_audio_config_info(), config.get_webrtc_3a_switch()]
  const told = vi.fn()
  config.query_stream_config(told)
  expect(told).toHaveBeenCalledOnce()
  expect(records).toEqual([
    { channel_count: 2, sample_rate: 44_100, volume: 1, cbr: true, volume_threshold: 0.5 },
    { echo_cancellation: true, noise_suppression: true, auto_gain_control: false },
  ])
  expect(config.get_video_config_info()).toMatchObject({
    width: 640,
    height: null,
    max_video_bit_rate: 900,
  })
  expect(config.get_webrtc_process_config_info()).toEqual({ voice_detection: true })

  const channel = configure(AUDIO_CHANNEL, { stream: { stream_config_info } }).config
  channel.query_stream_config()
  // The same `audio_ans: 1` that switched noise suppression on for biz type 8 has no such effect
  // here.
  expect(channel.get_webrtc_3a_switch().noise_suppression).toBe(false)
})

test('Without a configuration nothing changes', () => {
  for (const answers of [{}, { stream: {} }]) {
    const { config } = configure(8, answers)
    const told = vi.fn()
    config.query_stream_config(told)
    // Neither a timeout nor an answer without `stream_config_info` calls back, unlike the media
    // query below, which does so in every row.
    expect(told).not.toHaveBeenCalled()
    expect(config.get_webrtc_3a_switch().auto_gain_control).toBe(true)
  }
})

const initially = { echo_cancellation: true, noise_suppression: false, auto_gain_control: true }
const byDefault = { ...initially, auto_gain_control: false }
const given = { agc: { agc_mode: 1 }, ans: { ans_type: 1 } } as const

// In mode 1 `given` names no echo setting, and echo cancellation ends up off. A result of 3
// discards the configuration sent along with it. An empty answer or a timeout gives `byDefault` in
// modes 2 and 3, while mode 4 leaves the switches as they were.
test.each([
  [
    1,
    { config: given },
    { echo_cancellation: false, noise_suppression: true, auto_gain_control: true },
  ],
  [2, { config: given, result: 3 }, byDefault],
  [2, {}, byDefault],
  [3, undefined, byDefault],
  [4, undefined, initially],
])('In audio mode %i, %j makes %j', (mode, media, expected) => {
  const { config, scenes } = configure(AUDIO_CHANNEL, media && { media })
  const told = vi.fn()
  config.query_new_media_config(mode, told)
  expect(told).toHaveBeenCalledOnce()
  // Modes 1 to 3 are sent as they are, and 4 becomes scene 0.
  expect(scenes).toEqual([mode % 4])
  expect(config.get_webrtc_3a_switch()).toEqual(expected)
})

test('What comes late about an earlier audio mode changes nothing', () => {
  const answers: ((answer: DeepPartial<QueryNewMediaConfigRes>) => void)[] = []
  const client = Object.assign(new RpcClient(), {
    query_new_media_config: ((_, cb) => {
      // Keeps the answers back, so that the test can give them in the wrong order.
      answers.push((answer) => {
        const bytes = encode(writeQueryNewMediaConfigRes, answer)
        cb?.(decode(readQueryNewMediaConfigRes, bytes), false)
      })
    }) satisfies RpcClient['query_new_media_config'],
  })
  const config = new StreamConfig(client, { biz_type: AUDIO_CHANNEL }, false)
  const told = vi.fn()
  config.query_new_media_config(2, told)
  config.query_new_media_config(3, told)
  answers[1]?.({ config: given })
  // A copy, because the getter returns the live object, which would otherwise be compared with
  // itself.
  const chosen = { ...config.get_webrtc_3a_switch() }
  // By the table above, an empty answer for mode 2 would set the defaults if it still counted.
  answers[0]?.({})
  expect(config.get_webrtc_3a_switch()).toEqual(chosen)
  // The outdated answer still calls back, so its caller is not left waiting.
  expect(told).toHaveBeenCalledTimes(2)
})
