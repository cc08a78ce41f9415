import { setTimeout } from 'node:timers/promises'

/** @typedef {import('playwright-core').Page} Page */
/** @typedef {import('./platform.mjs').Addresses} Addresses */

const CHANNEL = 6100001
const READER = 30010001
const WRITER = 30010002
const ROOMS = 50
const FEW = 50

/**
 * An application whose window is closed, with its user signed in: how many ms a message takes to the
 * list beside the tray icon, and the longest task of the page while every room has a message a second.
 * @param {Page} page of the main window
 * @param {Page} list that of the tray's list
 * @param {Addresses} addresses
 */
export async function measureTray(page, list, { main }) {
  const order = async (/** @type {string} */ name, /** @type {object} */ fields) => {
    const headers = { 'content-type': 'application/json' }
    const body = JSON.stringify(fields)
    const reply = await fetch(`${main}/local/control/${name}`, { method: 'POST', headers, body })
    return /** @type {any} */ (await reply.json()).data
  }
  const write = (/** @type {number} */ subChannelId, /** @type {string} */ text) =>
    order('post-messages', { subChannelId, posts: [{ uid: WRITER, text }] })

  /** @type {number[]} */
  const rooms = await order('add-rooms', { firstChannelId: CHANNEL, count: ROOMS })
  const data = await order('sign-in', { uid: READER })
  await page.evaluate((data) => /** @type {any} */ (globalThis).login.loginSuccess(data), data)
  await page.evaluate(() => /** @type {any} */ (globalThis).api.closeWindow())
  const [first = 0] = rooms
  // Until the chat is ready, and the names are known.
  for (let count = 0; count === 0; await setTimeout(1000)) {
    await write(first, '有人吗？')
    count = await list
      .evaluate(() => /** @type {any} */ (globalThis).api.tray.getMessageList())
      .then((entries) => entries.length)
  }

  const times = []
  for (let index = 0; index < FEW; index++) {
    const text = `第${index}条`
    const arrival = whenListed(list, text)
    await setTimeout(20)
    const sent = performance.timeOrigin + performance.now()
    await write(first, text)
    times.push((await arrival) - sent)
  }

  await page.evaluate(() => {
    const page = /** @type {any} */ (globalThis)
    page.longest = 0
    new PerformanceObserver((entries) => {
      for (const { duration } of entries.getEntries())
        page.longest = Math.max(page.longest, duration)
    }).observe(/** @type {any} */ ({ entryTypes: ['longtask'] }))
  })
  for (let second = 0; second < 10; second++) {
    const isOver = setTimeout(1000)
    for (const room of rooms) {
      write(room, `第${second}秒`)
      await setTimeout(1000 / ROOMS / 2)
    }
    await isOver
  }
  const longest = await page.evaluate(() => /** @type {any} */ (globalThis).longest)
  await page.evaluate(() => /** @type {any} */ (globalThis).api.tray.clearAllMessage())
  return { times, longest: /** @type {number} */ (longest) }
}

/** On the clock that all processes of the machine share. */
const whenListed = (/** @type {Page} */ list, /** @type {string} */ text) =>
  list.evaluate(
    (text) =>
      new Promise((/** @type {(time: number) => void} */ resolve) => {
        const { windowBroadcast } = /** @type {any} */ (globalThis).channelBridge.messageBox
        const { off } = windowBroadcast.on(
          'onMessageUpdate',
          (/** @type {{ payload: { text: string }[] }} */ { payload }) => {
            if (!payload.some((entry) => entry.text.endsWith(text))) return
            off()
            resolve(performance.timeOrigin + performance.now())
          },
        )
      }),
    text,
  )
