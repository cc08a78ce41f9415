/** @typedef {import('playwright-core').Page} Page */
/** @typedef {import('./platform.mjs').Addresses} Addresses */

const TOPIC = '@TGS#_channelpro6100001@TOPIC#_channelpro7100002'
const MANY = 1000
const FEW = 200

/**
 * Messages from the page of one client to that of another: how many arrive in a second when they are
 * sent at once, and how many ms each takes when they are sent one by one.
 * @param {[sender: Page, reader: Page]} pages of clients without a chat
 * @param {Addresses} addresses
 */
export async function measureMessages([sender, reader], addresses) {
  await enterChat(sender, addresses, 30010001)
  await enterChat(reader, addresses, 30010002)
  const together = await sendAll(sender, reader, MANY, true)
  const single = await sendAll(sender, reader, FEW, false)
  const duration = Math.max(...together.arrived) - Math.min(...together.sent)
  return {
    perSecond: (MANY / duration) * 1000,
    times: single.arrived.map((time, index) => time - (single.sent[index] ?? Number.NaN)),
  }
}

/** Signs the page's IM client in, as a user of the platform's first day. */
async function enterChat(
  /** @type {Page} */ page,
  /** @type {Addresses} */ { main },
  /** @type {number} */ uid,
) {
  const order = async (/** @type {string} */ name) => {
    const headers = { 'content-type': 'application/json' }
    const body = JSON.stringify({ uid })
    const reply = await fetch(`${main}/local/control/${name}`, { method: 'POST', headers, body })
    return /** @type {any} */ (await reply.json()).data
  }
  const { hashUid } = await order('account')
  const { short_token } = await order('sign-in')
  const user = { userId: uid, userHashId: hashUid, shortToken: short_token.short_token }
  await page.evaluate(async (user) => {
    const page = /** @type {any} */ (globalThis)
    page.chat = page.pzim.create({ SDKAppID: 1000 })
    if ((await page.chat.login(user)) !== 'succes') throw new Error('The chat refuses its user')
  }, user)
}

/** When each message was sent, and when it arrived, on the clock that both pages share. */
async function sendAll(
  /** @type {Page} */ sender,
  /** @type {Page} */ reader,
  /** @type {number} */ count,
  /** @type {boolean} */ atOnce,
) {
  const arrivals = reader.evaluate((count) => {
    const { chat, IM_EVENT } = /** @type {any} */ (globalThis)
    /** @type {number[]} */
    const times = []
    return new Promise((/** @type {(times: number[]) => void} */ resolve) => {
      const listener = (/** @type {unknown[]} */ messages) => {
        for (const _ of messages) times.push(performance.timeOrigin + performance.now())
        if (times.length < count) return
        chat.off(IM_EVENT.MESSAGE_RECEIVED, listener)
        resolve(times)
      }
      chat.on(IM_EVENT.MESSAGE_RECEIVED, listener)
    })
  }, count)
  const sent = await sender.evaluate(
    async ({ to, count, atOnce }) => {
      const { chat } = /** @type {any} */ (globalThis)
      const times = []
      const answers = []
      for (let index = 0; index < count; index++) {
        const payload = { text: `第${index}条` }
        const message = chat.createTextMessage({ to, conversationType: 'GROUP', payload })
        times.push(performance.timeOrigin + performance.now())
        const answer = chat.sendMessage(message)
        answers.push(answer)
        if (!atOnce) await answer
      }
      await Promise.all(answers)
      return times
    },
    { to: TOPIC, count, atOnce },
  )
  return { sent, arrived: await arrivals }
}
