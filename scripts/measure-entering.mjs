import { setTimeout } from 'node:timers/promises'

const ROOM = '#/channel/6100001/7100004'
const TIMES = 20
/** Until the last conversation has ended for the others as well. */
const PAUSE = 400

/**
 * From the click that leads into a conversation to the console that says so, in ms.
 * @param {import('playwright-core').Page} page
 */
export async function measureEntering(page) {
  await page.evaluate((hash) => {
    /** @type {any} */
    globalThis.location.hash = hash
  }, ROOM)
  const enter = page.getByRole('button', { name: '进入语音聊天' })
  const times = []
  for (let time = 0; time < TIMES; time++) {
    await enter.waitFor()
    times.push(await enter.evaluate(untilConnected))
    await page.getByRole('button', { name: '退出语音子频道' }).click()
    await setTimeout(PAUSE)
  }
  return times
}

/** Hears of it from the document: a hidden window draws no frames. */
function untilConnected(/** @type {any} */ button) {
  const { document, MutationObserver } = /** @type {any} */ (globalThis)
  return new Promise((/** @type {(time: number) => void} */ resolve) => {
    const since = performance.now()
    const observer = new MutationObserver(() => {
      const console = document.querySelector('[data-live] output')
      if (console?.textContent !== '语音已连接') return
      observer.disconnect()
      resolve(performance.now() - since)
    })
    observer.observe(document.body, { subtree: true, childList: true, characterData: true })
    button.click()
  })
}
