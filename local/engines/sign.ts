/*
 * Signs a request's path together with its query and body fields, and returns the signature along
 * with the signer and time it was made for.
 */
import type { SignEngine } from '#common/engines/sign'
import { sign } from './signature'

export const generateAuth = ((input) => {
  const signer = { aid: 'local', time: Math.floor(Date.now() / 1000) }
  // A body field replaces a query field of the same name: a=1 in the query and a=2 in the body are
  // signed as a=2.
  const fields = { ...parseFields(input.queryJson), ...parseFields(input.bodyJson) }
  return { ...signer, auth: sign(input.path, fields, signer) }
}) satisfies SignEngine['generateAuth']

/** A form that its caller has written out arrives as text. */
function parseFields(json?: string): object {
  // The JSON text "a=1&b=2", quotes included, parses to a string and then becomes { a: '1', b: '2'
  // }. No text at all gives no fields.
  const fields = json ? JSON.parse(json) : {}
  return typeof fields === 'string' ? Object.fromEntries(new URLSearchParams(fields)) : fields
}
