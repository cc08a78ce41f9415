import { expect } from 'vitest'
import { loadModule } from '../scripts/page-module.mjs'
import { test } from './harness/test'
import type * as Media from './harness/voice-media'

declare const media: typeof Media

const AUDIO_CHANNEL = 11
const AUDIO_LINK = 8

test('a microphone is in use only while its stream wants it', async ({ signOut }) => {
  const page = await signOut()
  await loadModule(page, 'tests/harness/voice-media.ts', 'media')
  const call = await page.evaluateHandle(async (bizType) => {
    const captured: MediaStreamTrack[] = []
    const capture = navigator.mediaDevices.getUserMedia.bind(navigator.mediaDevices)
    navigator.mediaDevices.getUserMedia = async (constraints) => {
      const stream = await capture(constraints)
      captured.push(...stream.getTracks())
      return stream
    }
    const own = await media.makeStream(true, bizType)
    const events: unknown[] = []
    own.on('device_disabled', null, () => events.push('device_disabled'))
    own.on('audio_input_device_change', null, () => events.push('audio_input_device_change'))
    own.on('set_audio_mode_result', null, (isSet) => events.push(isSet))
    const devices = await navigator.mediaDevices.enumerateDevices()
    const microphones = devices.filter(({ kind }) => kind === 'audioinput')
    const init = () => new Promise((resolve) => own.init(() => resolve('captured'), resolve))
    return { captured, own, events, init, microphones }
  }, AUDIO_LINK)

  const outcomes = await call.evaluate(async ({ own, init }) => {
    await own.setAudioDeviceDetect(false, true)
    const missing = await init()
    await own.setAudioDeviceDetect(true, true)
    own.setVideoSource('no such camera')
    own.createStream({ audio: true, video: true })
    const refused = await init()
    own.createStream({ audio: true, video: false })
    return [missing, refused, await init()]
  })
  expect(outcomes).toEqual([
    expect.objectContaining({ err_code: 2 }),
    expect.objectContaining({ err_code: 5 }),
    'captured',
  ])

  /** How often there was a capture, and what is still in use. */
  const inUse = () =>
    call.evaluate(({ captured }) => {
      const live = captured.filter(({ readyState }) => readyState === 'live')
      return [captured.length, ...live.map((track) => captured.indexOf(track) + 1)]
    })
  const events = () => call.evaluate(({ events }) => events.splice(0))
  expect(await inUse()).toEqual([1, 1])

  const sent = await call.evaluateHandle(async ({ own }) => {
    const { connection } = await media.connect(own)
    return connection.get_peer_connection()?.getSenders()[0]
  })
  await call.evaluate(({ own, microphones }) => {
    for (const { deviceId } of microphones.slice(-3)) own.setAudioSource(deviceId)
  })
  await expect.poll(inUse).toEqual([3, 3])
  const newest = () =>
    call.evaluate(({ captured, microphones }, sender) => {
      const track = captured.at(-1)
      const isChosen = track?.getSettings().deviceId === microphones.at(-1)?.deviceId
      return { isSent: sender?.track === track, isChosen, isHeard: track?.enabled }
    }, sent)
  expect(await newest()).toEqual({ isSent: true, isChosen: true, isHeard: true })

  await call.evaluate(({ own }) => {
    own.muteAudio()
    own.apply_audio_constraints()
  })
  await expect.poll(events).toEqual([true])
  await expect.poll(inUse).toEqual([4, 4])
  expect(await newest()).toEqual({ isSent: true, isChosen: true, isHeard: false })

  await call.evaluate(async ({ microphones }) => {
    navigator.mediaDevices.enumerateDevices = async () => microphones.slice(1)
    navigator.mediaDevices.dispatchEvent(new Event('devicechange'))
    navigator.mediaDevices.dispatchEvent(new Event('devicechange'))
  })
  await expect.poll(events).toEqual(['audio_input_device_change'])

  const unplug = () =>
    call.evaluate(({ captured }) => {
      captured.at(-1)?.dispatchEvent(new Event('ended'))
    })
  await unplug()
  await expect.poll(inUse).toEqual([5, 5])
  expect(await newest()).toMatchObject({ isSent: true, isHeard: false })
  await unplug()
  expect(await events()).toEqual(['device_disabled'])

  await call.evaluate(async ({ own, microphones }) => {
    own.setAudioSource(microphones[0]?.deviceId ?? '')
    // Now the capture has begun.
    await null
    own.stop()
  })
  await expect.poll(inUse).toEqual([6])
  expect(await events()).toEqual([])
})

test('whoever is muted is silent for his own meter too', async ({ signOut }) => {
  const page = await signOut()
  await loadModule(page, 'tests/harness/voice-media.ts', 'media')
  const own = await page.evaluateHandle(async (bizType) => {
    const stream = await media.makeStream(true, bizType)
    stream.setMediaStream(media.playTone(440).media)
    return stream
  }, AUDIO_LINK)
  const level = () => own.evaluate((stream) => stream.getVolume()?.instant)
  await expect.poll(level).toBeGreaterThan(0)
  await own.evaluate((stream) => stream.muteAudio())
  await expect.poll(level).toBe(0)
})

test('a voice goes out over one connection and comes in over another', async ({ signOut }) => {
  const page = await signOut()
  await loadModule(page, 'tests/harness/voice-media.ts', 'media')
  const call = await page.evaluateHandle(async (bizType) => {
    const [voice, music] = [media.playTone(440), media.playTone(1000)]
    const own = await media.makeStream(true, bizType)
    own.setMediaStream(voice.media)
    const sending = await media.connect(own)
    // The page has a received sound only while something plays it.
    const relay = new Audio()
    relay.muted = true
    relay.srcObject = sending.received
    await relay.play()

    const other = await media.makeStream(false, bizType)
    const receiving = await media.connect(other, sending.received)
    return { voice, music, own, other, sending, receiving, relay }
  }, AUDIO_CHANNEL)

  await expect
    .poll(() =>
      call.evaluate(({ sending, receiving }) => [sending.events, receiving.events].flat()),
    )
    .toEqual(['answered', 'publish_ready own', 'answered', 'subscribe_ready other'])
  const offer = await call.evaluate(({ sending }) => sending.offer.sdp)
  expect(offer).toMatch(/^a=fmtp:111 .*;stereo=1;sprop-stereo=1\r$/m)
  expect(offer).toContain('a=rtcp-fb:111 nack\r\na=rtcp-fb:111 rrtr\r\n')

  const ear = await call.evaluateHandle(({ other }) => {
    other.setAudioVolume(50)
    other.play()
    if (!other.media_stream) throw new Error('Nothing has arrived')
    return media.listenTo(other.media_stream)
  })
  const heard = () => ear.evaluate(({ hears }) => [440, 1000].filter(hears))
  await expect.poll(heard).toEqual([440])
  expect(await call.evaluate(({ other }) => other.getAudioLevel())).toBe(0.5)
  expect(await call.evaluate(({ own }) => own.play())).toBeUndefined()
  expect(await page.locator('audio[id^=zvrtc]').count()).toBe(1)
  const energy = () => call.evaluate(({ other }) => other.getVolume()?.energy)
  await expect.poll(energy).toBeGreaterThan(70)

  await call.evaluate(({ own, music }) => own.start_mix(music.media))
  await expect.poll(heard).toEqual([440, 1000])
  await call.evaluate(({ own }) => own.start_mix(undefined))
  await call.evaluate(({ own }) => own.muteAudio())
  await expect.poll(heard).toEqual([1000])
  await call.evaluate(({ own }) => own.stop_mix())
  await expect.poll(heard).toEqual([])
  await expect.poll(energy).toBe(0)
  await call.evaluate(({ own }) => own.unmuteAudio())
  await expect.poll(heard).toEqual([440])

  const left = await call.evaluate(({ voice, own, other, sending, receiving }) => {
    const lines = [sending, receiving].map(({ connection }) => connection.get_peer_connection())
    const received = other.media_stream?.getTracks() ?? []
    for (const { connection } of [sending, receiving]) connection.stop()
    return {
      lines: lines.map((line) => line?.signalingState),
      received: received.map(({ readyState }) => readyState),
      given: voice.media.getTracks().map(({ readyState }) => readyState),
      volumes: [own.getVolume()?.energy, other.getVolume()],
      players: document.querySelectorAll('[id^=zvrtc]').length,
    }
  })
  expect(left).toEqual({
    lines: ['closed', 'closed'],
    received: ['ended'],
    given: ['live'],
    volumes: [0, null],
    players: 0,
  })
})
