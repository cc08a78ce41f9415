/** @typedef {import('playwright-core').Page} Page */

const ROOM = 7100003
const TEXTS = 30
const LETTERS = 200
const ENDLESS = 100_000

/**
 * What it costs to write in a room with 100 rows, and to receive texts that hold nothing but one
 * thing. The page has a signed-in user. All times are in ms.
 */
export async function measureWriting(/** @type {Page} */ page) {
  await page.evaluate((room) => {
    const { location } = /** @type {any} */ (globalThis)
    location.hash = `#/channel/6100001/${room}?source=8&zvdg`
  }, ROOM)
  await page.reload()
  await page.waitForFunction(() => /** @type {any} */ (globalThis).__im?.stateIM$.value === 1)
  await page.locator(`#MessageList [data-id^="${ROOM}"]`).first().waitFor()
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
  await stop.evaluate((/** @type {any} */ stop) => stop())
  const { rows, letters } = await page.evaluate(() => /** @type {any} */ (globalThis).writing)
  const longest = await page.evaluate(receiveEndless, ENDLESS)
  return { rows, letters, longest }
}

/** Notes how long after its key a row or letter is drawn, and fills the list. */
async function prepare(/** @type {number} */ room) {
  const page = /** @type {any} */ (globalThis)
  const { document, MutationObserver, requestAnimationFrame, setTimeout } = page
  const list = document.getElementById('MessageList')
  const newest = () => Number([...list.querySelectorAll('[id^="seq-"]')].at(-1)?.id.slice(4)) || 0
  let sequence = Math.max(newest(), 600)
  /** @type {{ rows: number[], letters: number[] }} */
  const times = { rows: [], letters: [] }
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
    (/** @type {any} */ { key, timeStamp }) => {
      pressed = timeStamp
      if (key === 'a') whenDrawn(() => times.letters.push(performance.now() - timeStamp))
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

/** 50 messages a second, until what this gives is called. */
function receiveSteadily() {
  const { clearInterval, receive, setInterval } = /** @type {any} */ (globalThis)
  const timer = setInterval(() => receive('我也来，八点前到。'), 20)
  return () => clearInterval(timer)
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
