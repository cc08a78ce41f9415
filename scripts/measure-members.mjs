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

/** What holds the page up while somebody scrolls to the last member, and while he searches. */
export async function memberTasks(/** @type {Page} */ page) {
  const store = await pageStore(page)
  const scrolling = await longestTask(page, () =>
    page.evaluate(
      async ([{ getState }, selector]) => {
        const { document, requestAnimationFrame } = /** @type {any} */ (globalThis)
        const isAtEnd = (/** @type {any} */ list) =>
          getState().memberListStore.loadingMoreStatus === 2 &&
          list.scrollTop + list.clientHeight >= list.scrollHeight - 1
        const list = document.querySelector(selector)
        while (!isAtEnd(list)) {
          list.scrollTop += 1000
          await new Promise(requestAnimationFrame)
        }
      },
      /** @type {const} */ ([store, ROWS]),
    ),
  )
  /** @type {number[]} */
  let searches = []
  const searching = await longestTask(page, async () => {
    searches = await searchTimes(page)
  })
  return { scrolling, searching, searches }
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
