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
