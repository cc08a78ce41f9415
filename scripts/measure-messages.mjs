import { order } from './platform-orders.mjs'

/** @typedef {import('playwright-core').Page} Page */
/** @typedef {import('./platform.mjs').Addresses} Addresses */

const CHANNEL = 6100001
const SUB_CHANNEL = 7100002
const ROUNDS = 5
const MANY = 1000
const FEW = 200

/**
 * Messages from one client to another: how many arrive in a second when they are sent at once, and
 * how many ms each takes when they are sent one by one. First the bridges' clients do it alone, then
 * the services of the pages, as users do.
 * @param {[sender: Page, reader: Page]} pages of applications without a user
 * @param {Addresses} addresses
 */
export async function measureMessages(pages, addresses) {
  const users = await Promise.all([30010001, 30010002].map((uid) => signIn(uid, addresses)))
  await Promise.all(pages.map((page, index) => useClient(page, users[index])))
  const { rates, times } = await measure(pages)
  await Promise.all(pages.map((page, index) => useService(page, users[index])))
  const throughServices = await measure(pages)
  return { rates, times, ratesThroughServices: throughServices.rates }
}

async function measure(/** @type {[sender: Page, reader: Page]} */ [sender, reader]) {
  const rates = []
  // In the first round other windows still load, and the browser compiles what runs: it doesn't count.
  for (let round = 0; round <= ROUNDS; round++) {
    const { sent, arrived } = await sendAll(sender, reader, MANY, true)
    if (round > 0) rates.push((MANY / (Math.max(...arrived) - Math.min(...sent))) * 1000)
  }
  const single = await sendAll(sender, reader, FEW, false)
  return {
    rates,
    times: single.arrived.map((time, index) => time - (single.sent[index] ?? Number.NaN)),
  }
}

/** A device of a user of the platform's first day. */
async function signIn(/** @type {number} */ uid, /** @type {Addresses} */ addresses) {
  const { hashUid } = await order(addresses, 'account', { uid })
  return { uid, hashUid, data: await order(addresses, 'sign-in', { uid }) }
}

/** Signs the page's IM client in, past the page's own service. */
function useClient(/** @type {Page} */ page, /** @type {any} */ { uid, hashUid, data }) {
  const user = { userId: uid, userHashId: hashUid, shortToken: data.short_token.short_token }
  const to = `@TGS#_channelpro${CHANNEL}@TOPIC#_channelpro${SUB_CHANNEL}`
  return page.evaluate(
    async ({ user, to }) => {
      const page = /** @type {any} */ (globalThis)
      const chat = page.pzim.create({ SDKAppID: 1000 })
      if ((await chat.login(user)) !== 'succes') throw new Error('The chat refuses its user')
      page.send = (/** @type {string} */ text) =>
        chat.sendMessage(
          chat.createTextMessage({ to, conversationType: 'GROUP', payload: { text } }),
        )
      page.hear = (/** @type {unknown} */ listener) =>
        chat.on(page.IM_EVENT.MESSAGE_RECEIVED, listener)
    },
    { user, to },
  )
}

/** Signs the page's user in, and so its service. */
async function useService(/** @type {Page} */ page, /** @type {any} */ { data }) {
  await page.evaluate((data) => /** @type {any} */ (globalThis).login.loginSuccess(data), data)
  await page.evaluate(() => {
    const { location } = /** @type {any} */ (globalThis)
    location.hash = '#/channel/discover?zvdg'
    location.reload()
  })
  await page.waitForFunction(() => '__im' in globalThis, undefined, { polling: 100 })
  await page.evaluate(
    async ({ fId, sId }) => {
      const page = /** @type {any} */ (globalThis)
      const { __im } = page
      // Only a page that was opened for debugging writes a line for each event.
      page.console.debug = () => {}
      if (!(await __im.waitIMReady())) throw new Error('The chat refuses its user')
      page.send = (/** @type {string} */ text) =>
        __im.sendMsg(__im.createMsg({ type: 1, payload: { text }, fId, sId }))
      page.hear = (/** @type {unknown} */ listener) =>
        __im.getObservable('rnew', sId).subscribe(listener)
    },
    { fId: CHANNEL, sId: SUB_CHANNEL },
  )
}

/** When each message was sent, and when it arrived, on the clock that both pages share. */
async function sendAll(
  /** @type {Page} */ sender,
  /** @type {Page} */ reader,
  /** @type {number} */ count,
  /** @type {boolean} */ atOnce,
) {
  const arrivals = reader.evaluate((count) => {
    /** @type {number[]} */
    const times = []
    return new Promise((/** @type {(times: number[]) => void} */ resolve) => {
      const { hear } = /** @type {any} */ (globalThis)
      hear((/** @type {unknown[]} */ messages) => {
        for (const _ of messages) times.push(performance.timeOrigin + performance.now())
        if (times.length === count) resolve(times)
      })
    })
  }, count)
  const sent = await sender.evaluate(
    async ({ count, atOnce }) => {
      const { send } = /** @type {any} */ (globalThis)
      const times = []
      const answers = []
      for (let index = 0; index < count; index++) {
        times.push(performance.timeOrigin + performance.now())
        const answer = send(`第${index}条`)
        answers.push(answer)
        if (!atOnce) await answer
      }
      await Promise.all(answers)
      return times
    },
    { count, atOnce },
  )
  return { sent, arrived: await arrivals }
}
