import { order } from './platform-orders.mjs'

/** @typedef {import('playwright-core').Page} Page */

const ROOM = 7100003
const OTHER_ROOM = 7100002
const WRITER = 30010003

/**
 * What the list of a room costs while others write. The messages come from the page itself, as if its
 * chat had received them: the list alone is measured.
 * @param {Page} page
 * @param {import('./platform.mjs').Addresses} addresses
 */
export async function measureRoom(page, addresses) {
  const posts = Array.from({ length: 300 }, (_, place) => ({ uid: WRITER, text: toText(place) }))
  await order(addresses, 'post-messages', { subChannelId: ROOM, posts })
  await page.evaluate(() => {
    const { location } = /** @type {any} */ (globalThis)
    location.hash = '#/channel/discover?zvdg'
  })
  await page.reload()
  await page.waitForFunction(() => /** @type {any} */ (globalThis).__im?.stateIM$.value === 1)
  await page.evaluate(prepare, ROOM)
  await enter(page, ROOM)
  const moved = await page.evaluate(readUpwards)
  const flushes = await page.evaluate(writeSteadily)
  const burst = await page.evaluate(writeAtOnce)
  return { moved, ...flushes, burst, ...(await growth(page)) }
}

/** Long texts fold as soon as they are drawn. */
const toText = (/** @type {number} */ place) =>
  `第${place}条，周六的四人局还差一位。`.repeat(place % 4 ? 1 : 40)

async function enter(/** @type {Page} */ page, /** @type {number} */ room) {
  await page.evaluate((room) => {
    const { location } = /** @type {any} */ (globalThis)
    location.hash = `#/channel/6100001/${room}?source=8&zvdg`
  }, room)
  await page.locator(`#MessageList [data-id^="${room}"]`).first().waitFor()
}

/** Publishes what the other measurements use in the page. */
function prepare(/** @type {number} */ room) {
  const page = /** @type {any} */ (globalThis)
  const { document, requestAnimationFrame } = page
  const rows = () => [...document.querySelectorAll('#MessageList [data-id]')]
  page.room = {
    rows,
    frame: () => new Promise(requestAnimationFrame),
    async toNewest() {
      const list = document.getElementById('MessageList')
      const isThere = () =>
        list.lastElementChild.querySelector('[data-id]') &&
        list.scrollHeight - list.scrollTop - list.clientHeight <= 1
      while (!isThere()) {
        list.scrollTop = list.scrollHeight
        await page.room.frame()
      }
    },
    newest: () => Number(rows().at(-1)?.id.slice('seq-'.length)),
    write(/** @type {number} */ first, /** @type {number} */ count) {
      const records = Array.from({ length: count }, (_, place) => {
        const sequence = first + place
        return {
          ID: `${room}${String(sequence).padStart(9, '0')}`,
          sequence,
          time: Math.floor(Date.now() / 1000),
          from: `writer-${sequence % 7}`,
          nick: `成员${sequence % 7}`,
          type: 'TIMTextElem',
          payload: { text: `第${sequence}条，周六的四人局还差一位，想来的说一声。` },
          cloudCustomData: '{"msgMergeType":[1]}',
        }
      })
      page.__im.getObservable('rnew', room).next(records)
    },
  }
}

/** How far the first visible row moves at most in any frame while older pages come in, in pixels. */
async function readUpwards() {
  const { document, room } = /** @type {any} */ (globalThis)
  const list = document.getElementById('MessageList')
  let most = 0
  for (let page = 0; page < 20; page++) {
    const [row] = room.rows()
    list.scrollTop = page % 2 ? 0 : 60
    await room.frame()
    let { top } = row.getBoundingClientRect()
    for (let count = 0, after = 0; count < 600 && after < 10; count++) {
      await room.frame()
      const now = row.getBoundingClientRect().top
      most = Math.max(most, Math.abs(now - top))
      top = now
      if (room.rows()[0] !== row) after++
    }
  }
  return most
}

/**
 * 50 messages a second: the times in ms that showing each portion takes, with all that React and the
 * layout do in the same task, and the longest task.
 */
async function writeSteadily() {
  const page = /** @type {any} */ (globalThis)
  const { PerformanceObserver, queueMicrotask, room, setTimeout } = page
  await room.toNewest()
  room.write(room.newest() + 1, 200)
  await new Promise((resolve) => setTimeout(resolve, 1000))
  /** @type {number[]} */
  const times = []
  let longest = 0
  const observer = new PerformanceObserver((/** @type {any} */ entries) => {
    for (const { duration } of entries.getEntries()) longest = Math.max(longest, duration)
  })
  observer.observe({ type: 'longtask' })
  page.setTimeout = (/** @type {() => void} */ callback, /** @type {number} */ delay) =>
    setTimeout(() => {
      const before = performance.now()
      callback()
      if (delay === 100) queueMicrotask(() => times.push(performance.now() - before))
    }, delay)
  let newest = room.newest()
  for (let count = 0; count < 500; count++) {
    room.write(++newest, 1)
    await new Promise((resolve) => setTimeout(resolve, 20))
  }
  page.setTimeout = setTimeout
  observer.disconnect()
  return { times, longest }
}

/** How many ms after 1,000 messages at once the last of them shows. */
async function writeAtOnce() {
  const { document, room } = /** @type {any} */ (globalThis)
  const last = room.newest() + 1000
  const before = performance.now()
  room.write(last - 999, 1000)
  while (!document.getElementById(`seq-${last}`)) await room.frame()
  return performance.now() - before
}

/**
 * What 90,000 messages and 45 changes of rooms leave behind, after the first 10,000 and 5.
 */
async function growth(/** @type {Page} */ page) {
  const session = await page.context().newCDPSession(page)
  await session.send('Performance.enable')
  const measure = async () => {
    await session.send('HeapProfiler.collectGarbage')
    const { metrics } = await session.send('Performance.getMetrics')
    const read = (/** @type {string} */ name) =>
      metrics.find((metric) => metric.name === name)?.value ?? Number.NaN
    return {
      heap: read('JSHeapUsedSize'),
      nodes: read('Nodes'),
      listeners: read('JSEventListeners'),
    }
  }
  const live = async (/** @type {number} */ rounds) => {
    for (let round = 0; round < rounds; round++) {
      await page.evaluate(async () => {
        const { document, room } = /** @type {any} */ (globalThis)
        await room.toNewest()
        const last = room.newest() + 2000
        for (let count = 0; count < 20; count++) {
          room.write(last - 1999 + count * 100, 100)
          await room.frame()
        }
        while (!document.getElementById(`seq-${last}`)) await room.frame()
      })
      await enter(page, round % 2 ? ROOM : OTHER_ROOM)
      await enter(page, ROOM)
    }
  }
  await live(5)
  const before = await measure()
  await live(45)
  const after = await measure()
  const percent = (/** @type {'nodes' | 'listeners'} */ name) =>
    (after[name] / before[name] - 1) * 100
  return {
    heapGrowth: (after.heap - before.heap) / 2 ** 20,
    nodeGrowth: percent('nodes'),
    listenerGrowth: percent('listeners'),
  }
}
