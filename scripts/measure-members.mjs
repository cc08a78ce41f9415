import { setTimeout as wait } from 'node:timers/promises'
import { longestTask } from './measure-side-bar.mjs'
import { pageStore } from './page-store.mjs'
import { order } from './platform-orders.mjs'

/** @typedef {import('playwright-core').Page} Page */

const CHANNEL = 6100002
const ROOM = 7200001
const ROWS = 'section[aria-label="成员"]'
const WORDS = [
  '橘猫',
  '松鼠',
  '邮差',
  '灯塔',
  '风筝',
  '旅人',
  '刺猬',
  '水獭',
  '船长',
  '石榴',
  '云朵',
]

/** Opens a room with so many members beside it. */
export async function openMembers(
  /** @type {Page} */ page,
  /** @type {import('./platform.mjs').Addresses} */ addresses,
  /** @type {number} */ count,
) {
  await order(addresses, 'fill-channel', { firstChannelId: CHANNEL, count })
  await page.evaluate((path) => {
    /** @type {any} */
    globalThis.location.hash = path
  }, `#/channel/${CHANNEL}/${ROOM}`)
  await page.locator(`${ROWS} [data-online]`).first().waitFor()
}

/**
 * The longest task over 50 ms while somebody scrolls to the last member. For whoever is connected to a
 * page the browser keeps all pictures that it lets go, and holds it up with that: this page scrolls
 * alone, and its title tells the result.
 */
export async function scrollingTask(
  /** @type {Page} */ page,
  /** @type {() => Promise<string[]>} */ pageTitles,
) {
  await page.evaluate(
    ([{ getState }, selector, pause]) => {
      const { document, requestAnimationFrame, PerformanceObserver } = /** @type {any} */ (
        globalThis
      )
      const list = document.querySelector(selector)
      const isAtEnd = () =>
        getState().memberListStore.loadingMoreStatus === 2 &&
        list.scrollTop + list.clientHeight >= list.scrollHeight - 1
      const rest = () => new Promise((resolve) => setTimeout(resolve, pause))
      const scroll = async () => {
        await rest()
        let longest = 0
        const observer = new PerformanceObserver((/** @type {any} */ tasks) => {
          for (const { duration } of tasks.getEntries()) longest = Math.max(longest, duration)
        })
        observer.observe({ type: 'longtask' })
        while (!isAtEnd()) {
          list.scrollTop += 1000
          await new Promise(requestAnimationFrame)
        }
        await rest()
        observer.disconnect()
        document.title = `longest task: ${longest}`
      }
      scroll()
    },
    /** @type {const} */ ([await pageStore(page), ROWS, 1000]),
  )
  await page.context().browser()?.close()
  while (true) {
    const result = /^longest task: (.*)/m.exec((await pageTitles()).join('\n'))
    if (result) return Number(result[1])
    await wait(500)
  }
}

/** What holds the page up while somebody searches among the members, and how long he waits. */
export async function searchingTask(/** @type {Page} */ page) {
  /** @type {number[]} */
  let times = []
  const longest = await longestTask(page, async () => {
    times = await searchTimes(page)
  })
  return { longest, times }
}

/** How many ms pass from the last key until the first member is found. */
function searchTimes(/** @type {Page} */ page) {
  return page.evaluate(
    async ({ words, selector }) => {
      const { document, requestAnimationFrame, Event, HTMLInputElement } = /** @type {any} */ (
        globalThis
      )
      const field = document.querySelector('[placeholder="搜索昵称"]')
      const { set } = Object.getOwnPropertyDescriptor(HTMLInputElement.prototype, 'value') ?? {}
      const times = []
      for (const word of words) {
        const before = performance.now()
        set?.call(field, word)
        field.dispatchEvent(new Event('input', { bubbles: true }))
        while (document.querySelector(`${selector} mark`)?.textContent !== word) {
          await new Promise(requestAnimationFrame)
        }
        times.push(performance.now() - before)
        await new Promise((resolve) => setTimeout(resolve, 200))
      }
      return times
    },
    { words: WORDS, selector: ROWS },
  )
}

/** How many ms pass from a right click on a member until his menu can be used. */
export function menuTimes(/** @type {Page} */ page) {
  return page.evaluate(async (selector) => {
    const { document, requestAnimationFrame, MouseEvent } = /** @type {any} */ (globalThis)
    const times = []
    for (let round = 0; round < 20; round++) {
      const row = document.querySelectorAll(`${selector} [data-online]`)[round % 5]
      const before = performance.now()
      row.dispatchEvent(new MouseEvent('contextmenu', { bubbles: true, cancelable: true }))
      while (!document.querySelector('#user-right-menu [role="menuitem"]')) {
        await new Promise(requestAnimationFrame)
      }
      times.push(performance.now() - before)
      document.body.dispatchEvent(new MouseEvent('pointerdown', { bubbles: true }))
      while (document.querySelector('#user-right-menu')) await new Promise(requestAnimationFrame)
    }
    return times
  }, ROWS)
}
