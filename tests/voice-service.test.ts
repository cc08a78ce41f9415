import type { Page } from 'playwright-core'
import { expect, vi } from 'vitest'
import { lin, xia, ye } from '../local/platform/seeds/people'
import { loadModule } from '../scripts/page-module.mjs'
import { go } from './harness/go'
import type { Platform } from './harness/platform'
import { test } from './harness/test'
import type * as VoiceVisit from './harness/voice-visit'

declare const voice: typeof VoiceVisit

const HOME = 6100001
const FIRST_TABLE = 7100004
const OFFICE = 7100023
const FULL_TABLE = 7100024

/** Connects the page to the agents of the schedule. */
async function connect(page: Page, { voice: servers }: Platform, uid: number) {
  await loadModule(page, 'tests/harness/voice-visit.ts', 'voice')
  return page.evaluate(
    async ({ servers, uid, room }) => {
      const schedule = await voice.getSchedule(servers, uid, room)
      const agents = schedule?.schedule_info.map(({ signal_agent_info }) => signal_agent_info)
      await voice.connect((agents ?? []).map((agent) => agent?.domain ?? ''))
      return schedule?.stream_server_id ?? 0
    },
    { servers, uid, room: FIRST_TABLE },
  )
}

/** By their places in the list. */
const usesAgents = (page: Page, places: string) =>
  vi.waitFor(async () => expect(await page.evaluate(() => voice.agents())).toBe(places))

const news = (page: Page) => page.evaluate(() => voice.news)
const join = (page: Page, room?: number) => page.evaluate((room) => voice.join(room), room)
const askVersion = (page: Page, server: number) =>
  page.evaluate((server) => voice.askVersion(server), server)

test('who joins a voice room is seen there until his page is gone', async ({
  meet,
  platform,
  signIn,
}) => {
  const [page, other] = [await signIn(lin), await meet(ye)]
  await connect(other, platform, ye)
  await join(other)
  const server = await connect(page, platform, lin)
  await usesAgents(page, '0,1')
  expect(await askVersion(page, server)).toMatch(/\d/)
  const { result, user_infos } = await join(page)
  expect({ result, user_infos }).toEqual({
    result: 0,
    user_infos: [{ user_id: xia }, { user_id: ye }],
  })
  await vi.waitFor(async () => expect(await news(other)).toContain(`+${lin}`))
  expect((await news(other)).filter((event) => event === `+${lin}`)).toHaveLength(1)

  /** In the side bar, after a start of the page. */
  const people = async () => {
    await other.reload()
    const names = other.locator(`[data-sid="${FIRST_TABLE}"]`).getByRole('listitem')
    await names.first().waitFor()
    return names.allInnerTexts()
  }
  await go(other, `${HOME}/7100001`)
  expect(await people()).toContain('林间小鹿')
  await page.reload()
  await vi.waitFor(async () => expect(await people()).not.toContain('林间小鹿'))
})

test('the connection outlives its agents', async ({ platform, signIn }) => {
  const page = await signIn(lin)
  const server = await connect(page, platform, lin)
  await usesAgents(page, '0,1')
  await join(page)
  // The default agent is the last of the four.
  for (const [place, then] of [
    [1, '2,1'],
    [2, '2,3'],
    [3, '0,3'],
    [0, '0,1'],
  ] as const) {
    await platform.control.stopAgent(place, 0)
    expect(await askVersion(page, server)).toMatch(/\d/)
    await usesAgents(page, then)
  }
  await Promise.all([0, 1, 2, 3].map((place) => platform.control.stopAgent(place, 4)))
  const patience = await askVersion(page, server)
  expect(patience).toBeGreaterThan(3000)
  await vi.waitFor(async () => expect(await askVersion(page, server)).toMatch(/\d/))
})

test('the service and its schedule refuse who may not come in', async ({ platform, signIn }) => {
  const page = await signIn(ye)
  await connect(page, platform, ye)
  for (const [room, msg] of [
    [OFFICE, '你没有权限访问该子频道'],
    [FULL_TABLE, '该语音子频道人数已满'],
  ] as const) {
    const { result, srv_resp } = await join(page, room)
    expect([result, JSON.parse(srv_resp).msg]).toEqual([10021, msg])
  }

  const ask = async (schedule_token: string) => {
    await loadModule(page, 'tests/harness/voice-visit.ts', 'voice')
    return page.evaluate(
      async ({ servers, uid, room }) => {
        const schedule = await voice.getSchedule(servers, uid, room)
        await voice.connect([])
        const late = await voice.getScheduleAgain()
        return [schedule, late].map((result) => result?.schedule_info.length)
      },
      { servers: { ...platform.voice, schedule_token }, uid: ye, room: FIRST_TABLE },
    )
  }
  expect(await ask('wrong')).toEqual([undefined, undefined])
  await platform.control.failWithStatus('/schedule/zvrtc_gate_list', 500)
  expect(await ask(platform.voice.schedule_token)).toEqual([undefined, 3])
})

test('ten thousand messages stop neither end', async ({ platform, signIn }) => {
  const page = await signIn(lin)
  const server = await connect(page, platform, lin)
  await page.evaluate((server) => {
    for (let message = 0; message < 10_000; message++) voice.askVersion(server)
  }, server)
  await vi.waitFor(async () => expect(await askVersion(page, server)).toMatch(/\d/))
})
