/** @typedef {import('playwright-core').Page} Page */

// All times are in ms, in the page of the main window.

/** The round trips of calls to the host. */
export function hostCallTimes(/** @type {Page} */ page) {
  return page.evaluate(async () => {
    const { api } = /** @type {any} */ (globalThis)
    const times = []
    for (let call = 0; call < 500; call++) {
      const before = performance.now()
      await api.getOsArch()
      times.push(performance.now() - before)
    }
    return times
  })
}

/** From the page's navigation until its layout stood. */
export function layoutTime(/** @type {Page} */ page) {
  return page.evaluate(() => performance.getEntriesByName('layout shown')[0]?.startTime ?? NaN)
}

/** From room to room of one channel, each until the first row of the new one shows. */
export function roomTimes(/** @type {Page} */ page) {
  return page.evaluate(async () => {
    const { document, location, requestAnimationFrame } = /** @type {any} */ (globalThis)
    const times = []
    for (let change = 0; change < 20; change++) {
      const before = performance.now()
      const room = 7100002 + (change % 2)
      location.hash = `#/channel/6100001/${room}?source=8`
      while (!document.querySelector(`#MessageList [data-id^="${room}"]`)) {
        await new Promise(requestAnimationFrame)
      }
      times.push(performance.now() - before)
    }
    return times
  })
}

/** Loads the page anew in a room, until it shows its messages and the chat can be used. */
export async function openRoom(/** @type {Page} */ page, /** @type {number} */ room) {
  await page.evaluate((room) => {
    const { location } = /** @type {any} */ (globalThis)
    location.hash = `#/channel/6100001/${room}?source=8&zvdg`
  }, room)
  await page.reload()
  await page.waitForFunction(() => /** @type {any} */ (globalThis).__im?.stateIM$.value === 1)
  await page.locator(`#MessageList [data-id^="${room}"]`).first().waitFor()
}
