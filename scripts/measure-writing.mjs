import { openRoom } from './measure-page.mjs'

/** @typedef {import('playwright-core').Page} Page */

const ROOM = 7100003
const TEXTS = 30
const LETTERS = 200
const MENTIONS = 20
const ENDLESS = 100_000
/** The browser doesn't list keys that were drawn sooner. */
const FAST = 16

/**
 * What it costs to write in a room with 100 rows, and to receive texts that hold nothing but one
 * thing. The page has a signed-in user. All times are in ms.
 */
export async function measureWriting(/** @type {Page} */ page) {
  await openRoom(page, ROOM)
  await page.evaluate(prepare, ROOM)
  await page.getByRole('textbox', { name: '消息' }).click()

  for (let count = 0; count < TEXTS; count++) {
    await page.keyboard.type('周六八点见')
    await page.keyboard.press('Enter')
    await page.waitForFunction(
      (count) => /** @type {any} */ (globalThis).writing.rows.length > count,
      count,
    )
  }
  const stop = await page.evaluateHandle(receiveSteadily)
  for (let count = 0; count < LETTERS; count++) await page.keyboard.press('a')
  const slowLetters = await stop.evaluate((/** @type {any} */ stop) => stop())
  const letters = [...Array(LETTERS - slowLetters.length).fill(FAST), ...slowLetters]
  const lists = await listTimes(page)
  const rows = await page.evaluate(() => /** @type {any} */ (globalThis).writing.rows)
  const longest = await page.evaluate(receiveEndless, ENDLESS)
  return { rows, letters, lists, longest }
}

/** Notes how long after its key a row is drawn, and fills the list. */
async function prepare(/** @type {number} */ room) {
  const page = /** @type {any} */ (globalThis)
  const { document, MutationObserver, requestAnimationFrame, setTimeout } = page
  const list = document.getElementById('MessageList')
  const newest = () => Number([...list.querySelectorAll('[id^="seq-"]')].at(-1)?.id.slice(4)) || 0
  let sequence = Math.max(newest(), 600)
  /** @type {{ rows: number[] }} */
  const times = { rows: [] }
  page.writing = times
  page.receive = (/** @type {string} */ text) => {
    sequence += 1
    const record = { ID: `${room}${String(sequence).padStart(9, '0')}`, sequence, from: 'writer' }
    const time = Math.floor(Date.now() / 1000)
    const content = { type: 'TIMTextElem', payload: { text }, cloudCustomData: '' }
    page.__im.getObservable('rnew', room).next([{ ...record, time, nick: '成员', ...content }])
  }
  const whenDrawn = (/** @type {() => void} */ callback) =>
    requestAnimationFrame(() => setTimeout(callback))
  let pressed = 0
  document.addEventListener(
    'keydown',
    (/** @type {any} */ { timeStamp }) => {
      pressed = timeStamp
    },
    true,
  )
  new MutationObserver((/** @type {any[]} */ changes) => {
    const added = changes.flatMap(({ addedNodes }) => [...addedNodes])
    const isOwn = (/** @type {any} */ node) =>
      node.matches?.('[data-status="unSend"]') || node.querySelector?.('[data-status="unSend"]')
    if (added.some(isOwn)) whenDrawn(() => times.rows.push(performance.now() - pressed))
  }).observe(list, { childList: true, subtree: true })
  for (let count = 0; count < 120; count++) page.receive('算我一个')
  await new Promise((resolve) => setTimeout(resolve, 2000))
}

/** From each "@" until the names that it asks for are drawn. */
async function listTimes(/** @type {Page} */ page) {
  /** @type {number[]} */
  const times = []
  for (let count = 0; count < MENTIONS; count++) {
    await page.evaluate(() => {
      const scope = /** @type {any} */ (globalThis)
      const { document, requestAnimationFrame } = scope
      const frame = () => new Promise(requestAnimationFrame)
      scope.listed = new Promise((resolve) => {
        const measure = async (/** @type {any} */ { timeStamp }) => {
          while (!document.querySelector('[role="listbox"] [role="option"]')) await frame()
          // The frame that draws them has ended when the next one begins.
          await frame()
          resolve(performance.now() - timeStamp)
        }
        document.addEventListener('keydown', measure, { capture: true, once: true })
      })
    })
    await page.keyboard.press('@')
    times.push(await page.evaluate(() => /** @type {any} */ (globalThis).listed))
    await page.keyboard.press('Escape')
    await page.keyboard.press('Backspace')
  }
  return times
}

/**
 * 50 messages a second, until what this gives is called: that tells how long after their keys the
 * letters stood on the screen. The browser itself says so, because a timer of the page runs only
 * once no more keys come.
 */
function receiveSteadily() {
  const page = /** @type {any} */ (globalThis)
  const { PerformanceObserver, clearInterval, receive, setInterval, setTimeout } = page
  /** @type {number[]} */
  const times = []
  const observer = new PerformanceObserver((/** @type {any} */ entries) => {
    for (const { name, duration } of entries.getEntries()) {
      if (name === 'keydown') times.push(duration)
    }
  })
  observer.observe({ type: 'event', durationThreshold: 16 })
  const timer = setInterval(() => receive('我也来，八点前到。'), 20)
  return async () => {
    clearInterval(timer)
    await new Promise((resolve) => setTimeout(resolve, 500))
    observer.disconnect()
    return times
  }
}

/** The longest task while such texts come in and are drawn. */
async function receiveEndless(/** @type {number} */ length) {
  const { PerformanceObserver, receive, setTimeout } = /** @type {any} */ (globalThis)
  let longest = 0
  const observer = new PerformanceObserver((/** @type {any} */ entries) => {
    for (const { duration } of entries.getEntries()) longest = Math.max(longest, duration)
  })
  observer.observe({ type: 'longtask' })
  for (const piece of ['[', '@', '\n', '[赞]']) {
    receive(piece.repeat(length))
    await new Promise((resolve) => setTimeout(resolve, 1000))
  }
  observer.disconnect()
  return longest
}
