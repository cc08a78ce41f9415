/**
 * Orders something of a running platform, as tests do.
 * @param {import('./platform.mjs').Addresses} addresses
 * @param {string} name
 * @param {object} body
 * @returns {Promise<any>} what it answers
 */
export async function order({ main }, name, body) {
  const reply = await fetch(`${main}/local/control/${name}`, {
    method: 'POST',
    headers: { 'content-type': 'application/json' },
    body: JSON.stringify(body),
  })
  const { error, msg, data } = /** @type {any} */ (await reply.json())
  if (error !== 0) throw new Error(`The platform refused "${name}": ${msg}`)
  return data
}

/**
 * Signs a user of the platform's first day in without a click.
 * @param {import('playwright-core').Page} page
 * @param {import('./platform.mjs').Addresses} addresses
 * @param {number} uid
 */
export async function signIn(page, addresses, uid) {
  const data = await order(addresses, 'sign-in', { uid })
  await page.evaluate((data) => /** @type {any} */ (globalThis).login.loginSuccess(data), data)
}
