import { setTimeout } from 'node:timers/promises'
import { order, signIn } from './platform-orders.mjs'

/** @typedef {import('playwright-core').Page} Page */
/** @typedef {import('./platform.mjs').Addresses} Addresses */

const OWNER = 30010016
const WRITER = 30010004
const SMALL = { id: 6100001, room: 7100001 }
const LARGE = { id: 6100004, room: 7600001 }
const ROUNDS = 15
const SECONDS = 5
const PER_SECOND = 50

/** Signs in who owns the channel of 1,000 rooms, and waits until he sees them. */
export async function openLargeChannel(
  /** @type {Page} */ page,
  /** @type {Addresses} */ addresses,
) {
  await signIn(page, addresses, OWNER)
  await openTimes(page, SMALL, 1)
  await openTimes(page, LARGE, 1)
  await setTimeout(5000)
}

/** How many ms pass from the click on a channel's picture until its rooms are drawn. */
export async function channelTimes(/** @type {Page} */ page) {
  const small = []
  const large = []
  for (let round = 0; round < ROUNDS; round++) {
    small.push(...(await openTimes(page, SMALL, 1)))
    large.push(...(await openTimes(page, LARGE, 1)))
  }
  return { small, large }
}

function openTimes(
  /** @type {Page} */ page,
  /** @type {typeof SMALL} */ channel,
  /** @type {number} */ count,
) {
  return page.evaluate(
    async ({ id, room, count }) => {
      const { document, requestAnimationFrame } = /** @type {any} */ (globalThis)
      const frame = () => new Promise(requestAnimationFrame)
      const find = async (/** @type {string} */ selector) => {
        for (;;) {
          const element = document.querySelector(selector)
          if (element) return element
          await frame()
        }
      }
      const times = []
      for (let round = 0; round < count; round++) {
        const picture = await find(`[data-fid="${id}"]`)
        const before = performance.now()
        picture.click()
        await find(`[data-subchannelid="${room}"]`)
        await frame()
        times.push(performance.now() - before)
        await new Promise((resolve) => globalThis.setTimeout(resolve, 500))
      }
      return times
    },
    { ...channel, count },
  )
}

/** The longest task over 50 ms that holds the page up during this, or 0. */
export async function longestTask(
  /** @type {Page} */ page,
  /** @type {() => Promise<unknown>} */ work,
) {
  await page.evaluate(() => {
    const page = /** @type {any} */ (globalThis)
    page.longTasks = []
    page.taskObserver = new PerformanceObserver((list) =>
      page.longTasks.push(...list.getEntries().map(({ duration }) => duration)),
    )
    page.taskObserver.observe({ type: 'longtask' })
  })
  await work()
  await setTimeout(500)
  return page.evaluate(() => {
    const { longTasks, taskObserver } = /** @type {any} */ (globalThis)
    taskObserver.disconnect()
    return Math.max(0, ...longTasks)
  })
}

const ROOMS = 'section[aria-label="子频道列表"]'

/** What people do with 1,000 rooms, and what holds the page up meanwhile. */
export async function roomTasks(/** @type {Page} */ page, /** @type {Addresses} */ addresses) {
  const scrolling = await longestTask(page, () =>
    page.evaluate(async (selector) => {
      const { document, requestAnimationFrame } = /** @type {any} */ (globalThis)
      const list = document.querySelector(selector)
      while (list.scrollTop + list.clientHeight < list.scrollHeight - 1) {
        list.scrollTop += 300
        await new Promise(requestAnimationFrame)
      }
      list.scrollTop = 0
    }, ROOMS),
  )
  const header = page.locator(`${ROOMS} [data-groupid]`).first()
  const folding = await longestTask(page, async () => {
    for (let click = 0; click < 10; click++) {
      await header.click()
      await setTimeout(100)
    }
  })
  const dragging = await longestTask(page, () => dragRooms(page))
  const writing = await longestTask(page, () => writeEverywhere(addresses))
  return { scrolling, folding, dragging, writing }
}

async function dragRooms(/** @type {Page} */ page) {
  for (let round = 0; round < 5; round++) {
    const rows = page.locator(`${ROOMS} [data-sid]`)
    const from = await rows.nth(1).boundingBox()
    const to = await rows.nth(8).boundingBox()
    if (!from || !to) throw new Error('The rooms are not drawn')
    await page.mouse.move(from.x + 40, from.y + 10)
    await page.mouse.down()
    await page.mouse.move(from.x + 40, from.y + 20)
    await page.mouse.move(to.x + 40, to.y + 25, { steps: 10 })
    await page.mouse.up()
    await setTimeout(300)
  }
}

/** Messages in as many rooms as come in a second. */
async function writeEverywhere(/** @type {Addresses} */ addresses) {
  const begin = performance.now()
  for (let count = 0; count < SECONDS * PER_SECOND; count++) {
    const subChannelId = LARGE.room + (count % PER_SECOND)
    const posts = [{ uid: WRITER, text: `第${count}条` }]
    await order(addresses, 'post-messages', { subChannelId, posts })
    const next = begin + ((count + 1) * 1000) / PER_SECOND
    await setTimeout(Math.max(0, next - performance.now()))
  }
}
