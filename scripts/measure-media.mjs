/** @typedef {import('playwright-core').Page} Page */

const ROOM = 7200001
const BATCH = 20
const BATCHES = 5

/**
 * What 100 photos of 12 megapixels cost: the longest task and the growth of the page's process, in ms
 * and MB, while 20 of them are sent at once and while the list is scrolled from end to end. The page
 * has a signed-in user.
 */
export async function measureMedia(
  /** @type {Page} */ page,
  /** @type {() => number} */ readMemory,
) {
  await page.evaluate((room) => {
    const { location } = /** @type {any} */ (globalThis)
    location.hash = `#/channel/6100002/${room}?source=8&zvdg`
  }, ROOM)
  await page.locator(`#MessageList [data-id^="${ROOM}"]`).first().waitFor()
  await page.evaluate(takePhotos, BATCH)
  const before = readMemory()
  const sending = await measureTasks(page, () => sendPhotos(page))
  const sent = readMemory()
  for (let batch = 1; batch < BATCHES; batch++) {
    await page.evaluate(takePhotos, BATCH)
    await sendPhotos(page)
  }
  const rested = readMemory()
  const scrolling = await measureTasks(page, () => page.evaluate(scrollThrough))
  return {
    sending,
    sendingMemory: sent - before,
    scrolling,
    scrollingMemory: readMemory() - rested,
  }
}

/** No two are the same file. The next file chooser answers with them. */
async function takePhotos(/** @type {number} */ count) {
  const { DataTransfer, Event, File, HTMLInputElement, OffscreenCanvas } = /** @type {any} */ (
    globalThis
  )
  const photos = new DataTransfer()
  for (let index = 0; index < count; index++) {
    const surface = new OffscreenCanvas(4000, 3000)
    const context = surface.getContext('2d')
    for (let place = 0; place < 4000; place++) {
      context.fillStyle = `hsl(${Math.random() * 360} 50% 50%)`
      context.fillRect(Math.random() * 4000, Math.random() * 3000, 200, 150)
    }
    const picture = await surface.convertToBlob({ type: 'image/jpeg', quality: 0.8 })
    photos.items.add(new File([picture], `${index}.jpg`, { type: 'image/jpeg' }))
  }
  HTMLInputElement.prototype.click = function () {
    this.files = photos.files
    this.dispatchEvent(new Event('change'))
  }
}

async function sendPhotos(/** @type {Page} */ page) {
  const newest = await page.locator('#MessageList [data-id]').last().getAttribute('id')
  // Looking for roles would take longer than what is measured.
  await page.locator('button[aria-label="更多"]').last().click()
  await page.locator('[role="menuitem"]').first().click()
  await page
    .locator(`#seq-${Number(newest?.slice('seq-'.length)) + BATCH}`)
    .waitFor({ timeout: 180_000 })
}

/** The longest task over 50 ms meanwhile. */
async function measureTasks(/** @type {Page} */ page, /** @type {() => Promise<void>} */ work) {
  await page.evaluate(() => {
    const scope = /** @type {any} */ (globalThis)
    scope.longest = 0
    scope.tasks = new scope.PerformanceObserver((/** @type {any} */ entries) => {
      for (const { duration } of entries.getEntries()) {
        scope.longest = Math.max(scope.longest, duration)
      }
    })
    scope.tasks.observe({ type: 'longtask' })
  })
  await work()
  return page.evaluate(() => {
    const { longest, tasks } = /** @type {any} */ (globalThis)
    tasks.disconnect()
    return /** @type {number} */ (longest)
  })
}

async function scrollThrough() {
  const { document, requestAnimationFrame } = /** @type {any} */ (globalThis)
  const list = document.getElementById('MessageList')
  for (const step of [-300, 300]) {
    for (let still = 0; still < 60; ) {
      const before = list.scrollTop
      list.scrollTop += step
      await new Promise(requestAnimationFrame)
      still = list.scrollTop === before ? still + 1 : 0
    }
  }
}
