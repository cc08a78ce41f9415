import { expect, test } from 'vitest'
import { agentsInUse } from './agents'
import { get_broswer_info, isTooOld } from './browser'
import { meanDelay, newDelays, oneWayDelay, sendDelay } from './delays'
import { currentSpeakers, newSpeakerList } from './speaker-list'
import { MUTED, newOwnVoice, QUIET, speakerStatus } from './speaker-status'
import { askForMute, askForUnmute, muteAnswered, newVoiceMute, unmuteAnswered } from './voice-mute'
import { newVolumes, takeLevels, volumeOfStream } from './volumes'

test('Mutes once, until somebody asks to be heard again or a mute has failed', () => {
  const mute = newVoiceMute()
  expect([askForMute(mute), askForMute(mute)]).toEqual([true, false])
  muteAnswered(mute, false)
  expect([askForMute(mute), askForMute(mute)]).toEqual([true, false])
  muteAnswered(mute, true)
  expect(askForMute(mute)).toBe(false)
  askForUnmute(mute)
  expect(askForMute(mute)).toBe(true)
})

test('One request to be heard stands for all that come while it waits, the last wish wins', () => {
  const mute = newVoiceMute()
  expect(askForUnmute(mute)).toBe(true)
  expect([askForUnmute(mute), askForUnmute(mute)]).toEqual([false, false])
  expect(unmuteAnswered(mute)).toEqual({ counts: true, asksAgain: true })

  expect(askForUnmute(mute)).toBe(true)
  askForUnmute(mute)
  askForMute(mute)
  expect(unmuteAnswered(mute)).toEqual({ counts: false, asksAgain: false })
})

test('Tells how the user speaks, and that he is muted or without microphone once', () => {
  const own = newOwnVoice()
  const mute = newVoiceMute()
  const sample = (origin_energy: number, mute_state = false) => {
    const energy = origin_energy < 42 ? 0 : origin_energy
    const volume = { instant: 0, slow: 0, clip: 0, db: 0, uid: 1, energy, origin_energy }
    return { mute_state, vad: energy > 0, volume }
  }
  const told = (energy: number, isMuted?: boolean) =>
    speakerStatus(own, mute, sample(energy, isMuted))

  expect(told(57)).toEqual([])
  askForUnmute(mute)
  const speaking = [{ status: 3, volume: 57 }]
  expect([57.8, 0, 12, -Infinity].map((energy) => told(energy))).toEqual([
    speaking,
    [],
    [QUIET],
    [QUIET],
  ])
  expect(own.audio_input_detect_result).toBe(true)
  expect([told(57, true), told(57, true)]).toEqual([[MUTED], []])
  expect(speakerStatus(own, mute, { mute_state: false, vad: true, volume: null })).toEqual([])
  own.device_disabled = true
  expect([told(57), told(57)]).toEqual([[QUIET], []])
})

test('A stream is as loud as the user whom it brings, by the channel’s share', () => {
  const volumes = newVolumes()
  expect(volumeOfStream(volumes, 'a', 5)).toBe(50)
  volumes.uid_to_volume_map.set(5, 60)
  expect(volumeOfStream(volumes, 'a', 5)).toBe(30)

  const about = { own: 1, atLeast: 42 * 1.12, delays: new Map([['mix', 12]]) }
  const notice = [
    { stream_id: 'mix', users_vd: [1, 6, 7].map((uid) => ({ uid, volume: uid === 7 ? 47 : 48 })) },
    { stream_id: 'empty', users_vd: [] },
    { stream_id: 'b', users_vd: [{ uid: 8, volume: 90 }] },
  ]
  volumes.uid_to_volume_map.set(8, 0)
  expect(takeLevels(volumes, notice, about)).toEqual([{ uid: 6, volume: 48, receive_rtt: 12 }])
  volumes.uid_to_volume_map.set(6, 20)
  expect(volumeOfStream(volumes, 'mix', 5)).toBe(10)
  volumes.subscribe_audio_volume_percent = 0
  expect(volumeOfStream(volumes, 'mix', 5)).toBe(0)
})

test('Names the speakers of a notice three times, then nobody', () => {
  const list = newSpeakerList()
  list.remote_speaker_users_list = [{ uid: 6, volume: 48, receive_rtt: -1 }]
  list.recv_speaker_users = true
  expect([1, 2, 3, 4, 5].map(() => currentSpeakers(list).length)).toEqual([1, 1, 1, 0, 0])
  list.recv_speaker_users = true
  expect(currentSpeakers(list)).toHaveLength(1)
})

test.each([
  [{ currentRoundTripTime: 0.05 }, 25],
  [{ currentRoundTripTime: 0.001, responsesReceived: 4, totalRoundTripTime: 0.02 }, 2],
  [{ currentRoundTripTime: 0.001, responsesReceived: 4, totalRoundTripTime: 0.004 }, 1],
  [{ currentRoundTripTime: 0.001 }, 1],
  [{ currentRoundTripTime: 0 }, undefined],
  [{ currentRoundTripTime: 0.05, state: 'waiting' }, undefined],
])('A round trip %o takes %o ms one way', (times, delay) => {
  expect(oneWayDelay({ type: 'candidate-pair', state: 'succeeded', ...times })).toBe(delay)
})

test('Without a microphone the delay is that of the others', () => {
  const delays = newDelays()
  expect(sendDelay(delays, true)).toEqual({ status: -1, send_rtt: -1 })
  expect(sendDelay(delays, false)).toEqual({ status: 0, send_rtt: 0 })
  delays.send_rtt = 7
  delays.stream_receive_rtt_map = new Map(Object.entries({ a: -1, b: 10, c: 15 }))
  expect(sendDelay(delays, true)).toEqual({ status: 0, send_rtt: 7 })
  expect(sendDelay(delays, false)).toEqual({ status: 0, send_rtt: 12 })
  expect(meanDelay(new Map([['a', -1]]))).toBeUndefined()
})

test.each([
  [[], []],
  [[0], [1, 2]],
  [[1], [1, 2]],
  [[2], [1]],
  [
    [0, 1],
    [1, 2],
  ],
])('Lines to the agents %j use the servers %j', (opened, servers) => {
  expect(agentsInUse([1, 2, 3], opened)).toEqual(servers)
})

const safari = (version: string) =>
  `Mozilla/5.0 (Macintosh) AppleWebKit/605.1.15 (KHTML, like Gecko) Version/${version} Safari/605.1.15`

test.each([
  ['Mozilla/5.0 AppleWebKit/537.36 Chrome/156.0.1.2 Safari/537.36', 'Chrome 156.0.1.2', false],
  ['Mozilla/5.0 Chrome/50.0 Safari/537.36 Edge/15.1', 'Edge 15.1', false],
  ['Mozilla/5.0 (Windows NT 10.0; Trident/7.0; rv:11.0) like Gecko', 'IE 11.0', false],
  ['curl', ' 0', false],
  [safari('9.1'), 'Safari 9.1', true],
  [safari('14.1'), 'Safari 14.1', true],
  [safari('15.0'), 'Safari 15.0', false],
])('%s is %s', (userAgent, name, isOld) => {
  const browser = get_broswer_info(userAgent)
  expect(`${browser.broswer} ${browser.version}`).toBe(name)
  expect(isTooOld(browser, 'MacIntel')).toBe(isOld)
})
