import type { Page } from 'playwright-core'
import { expect } from 'vitest'
import { textToBytes } from '#common/voice/signalling/codec'
import { METHODS } from '#common/voice/signalling/methods'
import { KickType } from '#common/voice/signalling/schema.js'
import { lin, ye } from '../local/platform/seeds/people'
import { loadModule } from '../scripts/page-module.mjs'
import type * as Leftovers from './harness/leftovers'
import type { Platform } from './harness/platform'
import { test } from './harness/test'
import type * as VoiceClient from './harness/voice-client'

declare const voice: typeof VoiceClient
declare const voiceLeftovers: typeof Leftovers

const TABLE = 7100004
const NEXT_TABLE = 7100005
const OFFICE = 7100023

async function enter(page: Page, { voice: servers }: Platform, uid: number, room = TABLE) {
  const visit = { servers, uid, room }
  await page.evaluate(({ servers, uid, room }) => voice.enter(servers, uid, room), visit)
}

const told = (page: Page) =>
  page.evaluate(() =>
    voice.told
      .map(({ event, uid }) => (uid ? `${event} ${uid}` : event))
      .filter((text) => text !== 'speaker-users'),
  )

/** Who speaks, by the newest news. */
const speakers = (page: Page) =>
  page.evaluate(() => {
    const news = voice.told.findLast(({ event }) => event === 'speaker-users')
    return ((news?.remote_speaker_users_list ?? []) as { uid: number }[]).map(({ uid }) => uid)
  })

test('two members of a voice room hear each other, and leaving leaves nothing behind', async ({
  signIn,
  meet,
  platform,
}) => {
  const [page, other] = [await signIn(lin), await meet(ye)]
  for (const each of [page, other]) await loadModule(each, 'tests/harness/voice-client.ts', 'voice')
  await enter(other, platform, ye)
  await enter(page, platform, lin)
  const hears = (isHeard: boolean, volume: number) =>
    expect
      .poll(() => other.evaluate((uid) => voice.hear(uid, 440), lin))
      .toEqual({ isHeard, volume })

  await page.evaluate(() => void voice.talk(440))
  await hears(false, 0.5)
  await page.evaluate(() => voice.client.unMuteVoice())
  await hears(true, 0.5)
  await expect.poll(() => speakers(other)).toEqual([lin])
  await other.evaluate((uid) => voice.client.setRemoteUserAudioVolume(String(uid), 40), lin)
  await hears(true, 0.2)
  await page.evaluate(() => voice.client.muteVoice())
  await hears(false, 0.2)
  await expect.poll(() => speakers(other)).toEqual([])

  const microphone = await other.evaluateHandle(() => voice.talk())
  await expect.poll(() => page.evaluate((uid) => voice.hear(uid, 1), ye)).toBeDefined()
  await other.evaluate(() => {
    for (const methods of voice.lines.values()) methods.length = 0
    voice.client.leave()
  })
  expect(await microphone.evaluate((track) => track?.readyState)).toBe('ended')
  await expect
    .poll(() => other.evaluate(() => [...voice.lines.keys()].map(({ readyState }) => readyState)))
    .toEqual([3, 3])
  const lastWords = ['unsubscribe_stream', 'unpublish_stream', 'leave_channel']
  const asked = await other.evaluate(() => [...voice.lines.values()])
  expect(asked.map((methods) => methods.filter((method) => !method.startsWith('report')))).toEqual([
    lastWords,
    lastWords,
  ])
  expect(await told(other)).toEqual([
    `peer-join ${lin}`,
    `remote-user-unmute ${lin}`,
    `remote-user-mute ${lin}`,
  ])
  await expect.poll(() => told(page)).toEqual([`stream-removed ${ye}`, `peer-leave ${ye}`])
})

test('twenty visits leave no connection, no track, no timer and hardly any memory', async ({
  signIn,
  meet,
  platform,
}) => {
  const [page, other] = [await signIn(lin), await meet(ye)]
  await loadModule(page, 'tests/harness/leftovers.ts', 'voiceLeftovers')
  for (const each of [page, other]) await loadModule(each, 'tests/harness/voice-client.ts', 'voice')
  await enter(other, platform, ye)
  await other.evaluate(async () => {
    await voice.talk(440)
    voice.client.unMuteVoice()
  })
  const browser = await page.context().newCDPSession(page)
  const memory = async () => {
    await browser.send('HeapProfiler.collectGarbage')
    return (await browser.send('Runtime.getHeapUsage')).usedSize / 2 ** 20
  }
  const visit = async () => {
    await enter(page, platform, lin)
    await page.evaluate(async () => {
      await voice.talk()
      voice.client.unMuteVoice()
    })
    await expect.poll(() => page.evaluate((uid) => voice.hear(uid, 440)?.isHeard, ye)).toBe(true)
    await page.evaluate(() => voice.leave())
    await expect.poll(() => page.evaluate(() => voiceLeftovers.leftovers())).toEqual([])
  }
  await visit()
  const before = await memory()
  for (let count = 0; count < 20; count++) await visit()
  expect((await memory()) - before).toBeLessThan(2)
})

test('a voice client tells once why it was silenced, sent away or not let in', async ({
  signIn,
  meet,
  platform,
}) => {
  const { control } = platform
  const [page, other] = [await signIn(lin), await meet(ye)]
  for (const each of [page, other]) await loadModule(each, 'tests/harness/voice-client.ts', 'voice')
  await expect(enter(other, platform, ye, OFFICE)).rejects.toThrow(/10021.*你没有权限访问该子频道/)

  // Where nobody goes meanwhile: at the other table somebody may still be missed from the last test.
  await enter(page, platform, lin, NEXT_TABLE)
  await control.failWithError(METHODS.publish_stream, 1, '')
  const talk = () => page.evaluate(() => voice.talk().then((track) => track?.readyState))
  await expect(talk()).rejects.toThrow('6 PUBLISH_STREAM_FAILED')
  expect(await talk()).toBe('live')

  const base_info = { user_id: lin, room_id: NEXT_TABLE }
  const tracer_id = textToBytes(`visit-${lin}`)
  await control.tellVoice(lin, 'force_mute_voice_event', { base_info })
  await control.tellVoice(lin, 'force_channel_mute_voice_event', { biz_type: 11, tracer_id })
  await control.tellVoice(lin, 'kick_event', { base_info, kt: KickType.KT_FORCE_USER })
  await enter(other, platform, lin, NEXT_TABLE)
  await expect
    .poll(() => told(page))
    .toEqual(['force-mute', 'force-channel-mute', 'force-leave-channel', 'repeated-join'])
})
