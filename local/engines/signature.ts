import { createHmac } from 'node:crypto'
import type { AuthSignature } from '#common/engines/sign'

const CARRIERS = new Set(['aid', 'time', 'auth'])

/**
 * The texts that both ends can tell of a request's fields, whatever its encoding: the values of
 * nested lists and records count under the names that lead to them, without list positions.
 * Values that encodings leave out or write in different ways (none, empty texts, files) don't count.
 */
function* fieldTexts(name: string, value: unknown): Generator<[name: string, text: string]> {
  if (value === null || value === undefined || value === '') return
  if (typeof value === 'object') {
    for (const [key, inner] of Object.entries(value)) {
      yield* fieldTexts(/^\d*$/.test(key) ? name : `${name}.${key}`, inner)
    }
    return
  }
  const nested = typeof value === 'string' && /^[[{]/.test(value) ? parseRecord(value) : undefined
  if (nested) yield* fieldTexts(name, nested)
  else yield [name, String(value)]
}

/** Forms carry a record inside a field as its JSON text. */
function parseRecord(text: string): object | undefined {
  try {
    return JSON.parse(text)
  } catch {
    return undefined
  }
}

/** Signs a request so that its receiver can repeat it from the path and the fields it gets. */
export function sign(
  path: string,
  fields: object,
  { aid, time }: Pick<AuthSignature, 'aid' | 'time'>,
): string {
  const texts = Object.entries(fields)
    .filter(([name]) => !CARRIERS.has(name))
    .flatMap(([name, value]) => [...fieldTexts(name, value)])
    .sort(([one], [other]) => (one < other ? -1 : one > other ? 1 : 0))
  return createHmac('sha256', process.env.ZV_LOCAL_SIGN_KEY ?? 'local development')
    .update(JSON.stringify([path, aid, String(time), texts]))
    .digest('hex')
}
