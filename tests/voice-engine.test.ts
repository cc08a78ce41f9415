import type { Page } from 'playwright-core'
import { expect, vi } from 'vitest'
import { lin, ye } from '../local/platform/seeds/people'
import { loadModule } from '../scripts/page-module.mjs'
import type { Application } from './harness/application'
import type * as Ear from './harness/ear'
import { test } from './harness/test'

declare const ear: typeof Ear

const FIRST_TABLE = 7100004
const SECOND_TABLE = 7100005
/** Longer than the pauses between the beeps of the browser's microphone. */
const SILENCE_MS = 1500

/** Connects the page's user, and tells what his window hears of the voice engine from now on. */
async function enter(page: Page, uid: number, room = FIRST_TABLE) {
  const answer = await page.evaluate(
    async ({ uid, room }) => {
      const rtc = globalThis.channelBridge.mainWindow?.zvRTCMiddleware
      if (!rtc) throw new Error('This window has no voice')
      const user = { userId: uid, userName: '', did: '', token: '' }
      const volumes = { audioVolumeInterval: 0, audioChannelMicDetectInterval: 0 }
      const kind = { audioMode: 1, appId: 11, bizType: 11 }
      const place = { channelId: room, roomId: room, trackerId: String(room) }
      await rtc.init({ ...user, ...volumes, ...kind, ...place })
      await rtc.initStream({ audio: true, video: false })
      const answer = await rtc.joinChannel({ channelId: room, userId: uid, joinMode: 1 })
      await Promise.all([rtc.setMicrophoneVolume(100), rtc.setAudioVolume(100)])
      return answer
    },
    { uid, room },
  )
  return answer?.err_code
}

const setMicrophone = (page: Page, isOpen: boolean) =>
  page.evaluate((isOpen) => {
    const rtc = globalThis.channelBridge.mainWindow?.zvRTCMiddleware
    return isOpen ? rtc?.unMouteVoice() : rtc?.muteVoice()
  }, isOpen)

const leave = (page: Page) =>
  page.evaluate(() => globalThis.channelBridge.mainWindow?.zvRTCMiddleware.leaveChannel('再见'))

const engineWindows = (app: Application) =>
  app.host(({ electron }) => {
    const addresses = electron.BrowserWindow.getAllWindows().map(({ webContents }) =>
      webContents.getURL(),
    )
    return addresses.filter((address) => address.endsWith('/voice-engine')).length
  })

/** The page in which the voice engine beside this one talks. */
async function enginePage(page: Page): Promise<Page> {
  const engine = page
    .context()
    .pages()
    .find((other) => other.url().endsWith('/voice-engine'))
  if (!engine) throw new Error('There is no voice engine')
  await loadModule(engine, 'tests/harness/ear.ts', 'ear')
  return engine
}

const silence = (engine: Page) => engine.evaluate(() => ear.silence())

/** Remembers from now on what the page's window is told under this name. */
async function follow(page: Page, name: 'remote_user_leaved' | 'websock-closed') {
  const told = await page.evaluateHandle((name) => {
    const told: unknown[] = []
    globalThis.channelBridge.mainWindow?.zvRTCMiddleware.on(name, (event) => told.push(event))
    return told
  }, name)
  return () => told.evaluate((told) => told.splice(0))
}

test('two hear each other while their microphones are open', async ({ app, meet, signIn }) => {
  const [page, other] = [await signIn(lin), await meet(ye)]
  expect([await enter(page, lin), await enter(other, ye)]).toEqual([0, 0])
  const [engine, otherEngine] = [await enginePage(page), await enginePage(other)]
  for (const [speaker, listener] of [
    [page, otherEngine],
    [other, engine],
  ] as const) {
    await setMicrophone(speaker, true)
    await vi.waitFor(async () => expect(await silence(listener)).toBeLessThan(500))
    await setMicrophone(speaker, false)
    await vi.waitFor(async () => expect(await silence(listener)).toBeGreaterThan(SILENCE_MS))
  }

  // In turn and at once: an engine ends before the next one begins.
  for (const room of [SECOND_TABLE, FIRST_TABLE, SECOND_TABLE]) {
    leave(page)
    expect(await enter(page, lin, room)).toBe(0)
    expect(await engineWindows(app)).toBe(1)
  }
  await leave(page)
  await vi.waitFor(async () => expect(await engineWindows(app)).toBe(0))
})

test('nobody stays in a voice room without a window that could hang up', async ({
  app,
  meet,
  signIn,
}) => {
  const other = await meet(ye)
  await enter(other, ye)
  const hasLeft = await follow(other, 'remote_user_leaved')
  const ends = {
    reload: (page: Page) => page.reload(),
    signOut: (page: Page) => page.evaluate(() => login.logout()),
    quit: () => app.restart(),
  }
  for (const [name, end] of Object.entries(ends)) {
    const page = await signIn(lin)
    expect(await enter(page, lin)).toBe(0)
    await end(page)
    await vi.waitFor(async () => expect([name, await hasLeft()]).toEqual([name, [{ uid: lin }]]))
    expect(await engineWindows(app)).toBe(0)
  }
})

test('an engine that breaks down is a lost connection, and the next one works', async ({
  app,
  signIn,
}) => {
  const page = await signIn(lin)
  await enter(page, lin)
  const isLost = await follow(page, 'websock-closed')
  await app.host(({ electron }) => {
    for (const { webContents } of electron.BrowserWindow.getAllWindows()) {
      if (webContents.getURL().endsWith('/voice-engine')) webContents.forcefullyCrashRenderer()
    }
  })
  await vi.waitFor(async () => expect(await isLost()).toHaveLength(1))
  await leave(page)
  expect(await enter(page, lin)).toBe(0)
  expect(await engineWindows(app)).toBe(1)
})
