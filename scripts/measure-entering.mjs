import { setTimeout } from 'node:timers/promises'

const ROOM = '#/channel/6100001/7100004'
const TIMES = 20
/** Until the last conversation has ended for the others as well. */
const PAUSE = 400

/** How long people talk, and how long before that, in ms. */
const TALK = 20_000
const SETTLING = 3000

/** @typedef {import('playwright-core').Page} Page */

const leave = (/** @type {Page} */ page) =>
  page.getByRole('button', { name: '退出语音子频道' }).click()

/** Shows the room, and gives how many ms it takes from the click to the console that says so. */
async function enter(/** @type {Page} */ page) {
  await page.evaluate((hash) => {
    /** @type {any} */
    globalThis.location.hash = hash
  }, ROOM)
  const button = page.getByRole('button', { name: '进入语音聊天' })
  await button.waitFor()
  return button.evaluate(untilConnected)
}

/** From the click that leads into a conversation, again and again. */
export async function measureEntering(/** @type {Page} */ page) {
  const times = []
  for (let time = 0; time < TIMES; time++) {
    times.push(await enter(page))
    await leave(page)
    await setTimeout(PAUSE)
  }
  return times
}

/**
 * What share of a core each application needs during a conversation. The first one talks.
 * @param {[speaker: Page, listener: Page]} pages
 * @param {() => number[]} processorTimes of the applications so far, in ms
 */
export async function measureTalking(pages, processorTimes) {
  for (const page of pages) await enter(page)
  await pages[0].evaluate(() => {
    const { zvRTCMiddleware } = /** @type {any} */ (globalThis).channelBridge.mainWindow
    zvRTCMiddleware.setMicrophoneVolume(100)
    zvRTCMiddleware.unMouteVoice()
  })
  await setTimeout(SETTLING)
  const before = processorTimes()
  await setTimeout(TALK)
  const shares = processorTimes().map((time, place) => (time - Number(before[place])) / TALK)
  for (const page of pages) await leave(page)
  return shares
}

/** Hears of it from the document: a hidden window draws no frames. */
function untilConnected(/** @type {any} */ button) {
  const { document, MutationObserver } = /** @type {any} */ (globalThis)
  return new Promise((/** @type {(time: number) => void} */ resolve) => {
    const since = performance.now()
    const observer = new MutationObserver(() => {
      const console = document.querySelector('[data-live] output')
      if (console?.textContent !== '语音已连接') return
      observer.disconnect()
      resolve(performance.now() - since)
    })
    observer.observe(document.body, { subtree: true, childList: true, characterData: true })
    button.click()
  })
}
