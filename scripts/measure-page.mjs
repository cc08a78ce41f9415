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

/** Changes between two empty channels, each until the new one is drawn. */
export async function routeTimes(
  /** @type {Page} */ page,
  /** @type {import('./platform.mjs').Addresses} */ { main },
) {
  const reply = await fetch(`${main}/local/control/sign-in`, {
    method: 'POST',
    headers: { 'content-type': 'application/json' },
    body: JSON.stringify({ uid: 30010001 }),
  })
  const { data } = /** @type {{ data: object }} */ (await reply.json())
  return page.evaluate(async (signInData) => {
    const { login, document, location, requestAnimationFrame } = /** @type {any} */ (globalThis)
    await login.loginSuccess(signInData)
    const times = []
    for (let change = 0; change < 20; change++) {
      const before = performance.now()
      const shown = document.querySelector('main > *')
      location.hash = `#/channel/${1 + (change % 2)}?source=8`
      while (document.querySelector('main > *') === shown) {
        await new Promise(requestAnimationFrame)
      }
      times.push(performance.now() - before)
    }
    return times
  }, data)
}
