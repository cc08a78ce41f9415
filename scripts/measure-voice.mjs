import { setTimeout } from 'node:timers/promises'
import { loadModule } from './page-module.mjs'

/** @typedef {import('playwright-core').Page} Page */

const ROOM = 7100004
const USERS = [30010001, 30010003]
const TIMES = 30
/** Until all have fallen silent. */
const PAUSE = 400

/**
 * How soon one hears another in a voice room, in ms: from his unmuting to his first sound, and how
 * much later a tone comes through the service than over a connection of the two pages alone.
 * @param {[speaker: Page, listener: Page]} pages
 * @param {import('./platform.mjs').Addresses['voice']} servers
 */
export async function measureVoice([speaker, listener], servers) {
  for (const [place, page] of [speaker, listener].entries()) {
    await loadModule(page, 'tests/harness/voice-client.ts', 'voice')
    await page.evaluate(
      ({ servers, uid, room }) => /** @type {any} */ (globalThis).voice.enter(servers, uid, room),
      { servers, uid: USERS[place], room: ROOM },
    )
  }
  const offer = await speaker.evaluate(speak)
  await listener.locator('audio[id^=zvrtc]').waitFor({ state: 'attached' })
  const answer = await listener.evaluate(listen, offer)
  await speaker.evaluate((answer) => /** @type {any} */ (globalThis).line.take(answer), answer)

  const unmutings = []
  const delays = []
  for (let time = 0; time < TIMES; time++) {
    const { since, until } = await hear([speaker, listener], 'unmute', ['service'])
    unmutings.push(until - since)
  }
  for (let time = 0; time < TIMES; time++) {
    const { began } = await hear([speaker, listener], 'sound', ['service', 'direct'])
    delays.push(Number(began[0]) - Number(began[1]))
  }
  return { unmutings, delays }
}

/** Begins a tone, and waits until the ways have brought it. */
async function hear(
  /** @type {[speaker: Page, listener: Page]} */ [speaker, listener],
  /** @type {'unmute' | 'sound'} */ begin,
  /** @type {string[]} */ ways,
) {
  await speaker.evaluate((begin) => /** @type {any} */ (globalThis).line[begin](false), begin)
  await setTimeout(PAUSE)
  const heard = listener.evaluate((ways) => /** @type {any} */ (globalThis).hear(ways), ways)
  const since = await speaker.evaluate((begin) => {
    const { line } = /** @type {any} */ (globalThis)
    const now = Date.now()
    line[begin](true)
    return now
  }, begin)
  return { since, .../** @type {{ until: number, began: number[] }} */ (await heard) }
}

/** Sends a tone to the room and, by itself, to whoever answers the offer that this gives. */
async function speak() {
  const page = /** @type {any} */ (globalThis)
  const track = await page.voice.talk(440)
  const connection = new page.RTCPeerConnection()
  connection.addTrack(track, new page.MediaStream([track]))
  page.line = {
    take: (/** @type {object} */ answer) => connection.setRemoteDescription(answer),
    unmute(/** @type {boolean} */ isHeard) {
      if (isHeard) page.voice.client.unMuteVoice()
      else page.voice.client.muteVoice()
    },
    sound(/** @type {boolean} */ isHeard) {
      track.enabled = isHeard
    },
  }
  await connection.setLocalDescription()
  while (connection.iceGatheringState !== 'complete') {
    await new Promise((resolve) => connection.addEventListener('icegatheringstatechange', resolve))
  }
  return connection.localDescription.toJSON()
}

/** Answers the offer, and can tell from now on when a tone begins, on either way. */
async function listen(/** @type {object} */ offer) {
  const page = /** @type {any} */ (globalThis)
  const connection = new page.RTCPeerConnection()
  // A received sound is there only while something plays it.
  const player = new page.Audio()
  player.muted = true
  connection.ontrack = (/** @type {any} */ { streams }) => {
    player.srcObject = streams[0]
    player.play()
  }
  await connection.setRemoteDescription(offer)
  await connection.setLocalDescription()
  while (connection.iceGatheringState !== 'complete') {
    await new Promise((resolve) => connection.addEventListener('icegatheringstatechange', resolve))
  }

  const context = new page.AudioContext()
  const both = context.createChannelMerger(2)
  const { srcObject } = page.document.querySelector('audio[id^=zvrtc]')
  for (const [place, media] of [srcObject, player.srcObject].entries()) {
    context.createMediaStreamSource(media).connect(both, 0, place)
  }
  const ear = context.createScriptProcessor(256, 2, 1)
  both.connect(ear).connect(context.destination)
  const ways = ['service', 'direct'].map((name) => ({ name, lastLoud: 0, began: 0 }))
  ear.onaudioprocess = (/** @type {any} */ { inputBuffer, playbackTime }) => {
    for (const [place, way] of ways.entries()) {
      for (const [index, sample] of inputBuffer.getChannelData(place).entries()) {
        if (Math.abs(sample) < 0.05) continue
        const time = 1000 * (playbackTime + index / context.sampleRate)
        if (time - way.lastLoud > 100) way.began = time
        way.lastLoud = time
      }
    }
  }
  page.hear = async (/** @type {string[]} */ names) => {
    const asked = ways.filter(({ name }) => names.includes(name))
    for (const way of asked) way.began = 0
    while (asked.some(({ began }) => !began)) await new Promise((go) => page.setTimeout(go, 1))
    return { until: Date.now(), began: asked.map(({ began }) => began) }
  }
  return connection.localDescription.toJSON()
}
