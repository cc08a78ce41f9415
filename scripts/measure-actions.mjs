import { openRoom } from './measure-page.mjs'
import { order } from './platform-orders.mjs'

/** @typedef {import('playwright-core').Page} Page */
/** @typedef {import('./platform.mjs').Addresses} Addresses */

const ROOM = 7100003
const WRITER = 30010003
const ROWS = 100
const ROUNDS = 20
const FACE = '火'
const REACTION_NOTICE = 1142

/**
 * What it costs to act on messages, with 100 rows shown. All times are in ms.
 * @param {[actor: Page, reader: Page]} pages with a signed-in user each
 * @param {Addresses} addresses
 */
export async function measureActions([actor, reader], addresses) {
  await Promise.all([openRoom(actor, ROOM), openRoom(reader, ROOM)])
  const posts = Array.from({ length: ROWS }, (_, place) => ({
    uid: WRITER,
    text: `第${place + 1}条，周六的四人局还差一位。`,
  }))
  await order(addresses, 'post-messages', { subChannelId: ROOM, posts })
  const newest = `第${ROWS}条，周六的四人局还差一位。`
  for (const page of [actor, reader]) await page.getByText(newest).waitFor()
  const menus = await actor.evaluate(openMenus, ROUNDS)
  for (const page of [actor, reader]) await react(page, newest)
  const reactions = []
  for (let round = 0; round < ROUNDS; round++) reactions.push(await toggle(actor, reader))
  const { longest, moved } = await reader.evaluate(hearReactions, {
    room: ROOM,
    kind: REACTION_NOTICE,
  })
  return { menus, reactions, longest, moved }
}

async function react(/** @type {Page} */ page, /** @type {string} */ text) {
  await page.getByText(text).click({ button: 'right' })
  await page.getByRole('menuitem', { name: '表态', exact: true }).click()
  const faces = page.getByRole('dialog', { name: '选择表态' })
  await faces.locator(`[data-hint="${FACE}"]`).last().click()
  await page.locator(`#MessageList [data-hint="${FACE}"][aria-pressed="true"]`).waitFor()
}

/** From a right click on a message until its menu is drawn. */
async function openMenus(/** @type {number} */ rounds) {
  const { document, requestAnimationFrame, MouseEvent } = /** @type {any} */ (globalThis)
  const frame = () => new Promise(requestAnimationFrame)
  const times = []
  for (let round = 0; round < rounds; round++) {
    const rows = [...document.querySelectorAll('#MessageList [id^="seq-"]')]
    const options = { bubbles: true, cancelable: true, clientX: 600, clientY: 300 }
    const before = performance.now()
    rows.at(-1 - (round % 5)).dispatchEvent(new MouseEvent('contextmenu', options))
    while (!document.querySelector('[role="menuitem"]')) await frame()
    // The frame that draws it has ended when the next one begins.
    await frame()
    times.push(performance.now() - before)
    document.body.dispatchEvent(new MouseEvent('pointerdown', { bubbles: true }))
    while (document.querySelector('[role="menuitem"]')) await frame()
  }
  return times
}

/** From one user's click on a reaction until the other sees the new count. */
async function toggle(/** @type {Page} */ actor, /** @type {Page} */ reader) {
  const selector = `#MessageList [data-hint="${FACE}"]`
  await reader.evaluate((selector) => {
    const page = /** @type {any} */ (globalThis)
    const { document, requestAnimationFrame } = page
    const count = () => document.querySelector(selector).textContent
    const last = count()
    page.changed = (async () => {
      while (count() === last) await new Promise(requestAnimationFrame)
      return performance.timeOrigin + performance.now()
    })()
  }, selector)
  const clicked = await actor.evaluate((selector) => {
    /** @type {any} */
    const { document } = globalThis
    document.querySelector(selector).click()
    return performance.timeOrigin + performance.now()
  }, selector)
  const changed = await reader.evaluate(() => /** @type {any} */ (globalThis).changed)
  // The next click has to wait for the answer to this one.
  await actor.waitForTimeout(100)
  return changed - clicked
}

/** 100 reactions in a second, heard by somebody who reads older messages. */
async function hearReactions(/** @type {{ room: number, kind: number }} */ { room, kind }) {
  const page = /** @type {any} */ (globalThis)
  const { document, requestAnimationFrame, PerformanceObserver, setTimeout } = page
  const list = document.getElementById('MessageList')
  list.scrollTop = list.scrollHeight / 2
  await new Promise((resolve) => setTimeout(resolve, 500))
  const rows = [...list.querySelectorAll('[id^="seq-"]')]
  const { top } = list.getBoundingClientRect()
  const read = rows.find((row) => row.getBoundingClientRect().top >= top)
  const place = read.getBoundingClientRect().top
  let longest = 0
  const observer = new PerformanceObserver((/** @type {any} */ entries) => {
    for (const { duration } of entries.getEntries()) longest = Math.max(longest, duration)
  })
  observer.observe({ type: 'longtask' })
  let moved = 0
  for (let count = 0; count < 100; count++) {
    const msgSeq = Number(rows[count % rows.length].id.slice('seq-'.length))
    const emHasClick = [{ declareEmoticonId: 1, declareEmoticonContent: '点赞', count: 1 }]
    page.__im.getSYSObservable(kind).next({ secondChannelId: room, msgSeq, emHasClick })
    await new Promise((resolve) => setTimeout(resolve, 10))
    await new Promise(requestAnimationFrame)
    moved = Math.max(moved, Math.abs(read.getBoundingClientRect().top - place))
  }
  observer.disconnect()
  return { longest, moved }
}
